/**
 * An `XMLHttpRequest` that sends by `fetch`, and so to the stand-in. The app uploads files with it to show the
 * progress.
 */
export class SentByFetch {
  upload = {}
  onload = () => {}
  onerror = () => {}
  responseType = ''
  status = 0
  response: Blob | undefined
  responseText = ''
  private request: [method: string, url: string] = ['', '']
  private headers: Record<string, string> = {}

  open(...request: [method: string, url: string]) {
    this.request = request
  }
  setRequestHeader(name: string, value: string) {
    this.headers[name] = value
  }
  abort() {}
  async send(body?: FormData) {
    const [method, url] = this.request
    try {
      const reply = await fetch(url, { method, headers: this.headers, body })
      this.status = reply.status
      if (this.responseType === 'blob') this.response = await reply.blob()
      else this.responseText = await reply.text()
      this.onload()
    } catch {
      this.onerror()
    }
  }
}
