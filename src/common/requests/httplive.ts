import {
  formType,
  hideLoading,
  jsonType,
  NoReply,
  request,
  showLoading,
  toast,
  upload,
  type RequestData,
} from '@/kit'
import { signParams } from '../cipher'
import type { Navigation } from '../navigation'
import { isLoginExpired, Told, type ApiEnvelope } from '../reply'
import { appConfig } from '../settings'
import { dropStored, getStored } from '../stored'

/** Which sign-in a server knows a user by. */
const authorisation = {
  none: () => undefined,
  mall: () => getStored('token'),
  agent: () => getStored('syToken'),
  partner: () => `Bearer ${appConfig.vorToken}`,
  /** Paths with "/common" are open to everyone. */
  promotion: (path: string) => (path.includes('/common') ? undefined : getStored('promotionToken')),
}

interface Server {
  base: string
  method?: 'GET'
  contentType: string
  auth: keyof typeof authorisation
  signed?: true
  /** Waits long for every answer, not only for those to requests that change something. */
  patient?: true
}

const servers = {
  post: { base: appConfig.baseUrl, contentType: formType, auth: 'mall', signed: true, patient: true },
  scanOrderPost: { base: appConfig.scanUrl, contentType: formType, auth: 'mall', signed: true },
  postSY: { base: appConfig.agentUrl, contentType: jsonType, auth: 'agent' },
  getSY: { base: appConfig.agentUrl, method: 'GET', contentType: jsonType, auth: 'agent' },
  getDornik: {
    base: appConfig.embeddedActivityCenter,
    method: 'GET',
    contentType: formType,
    auth: 'none',
    patient: true,
  },
  postDornik: { base: appConfig.agentUrl, contentType: formType, auth: 'mall', patient: true },
  postDornikPing: { base: appConfig.agentUrlping, contentType: formType, auth: 'mall', patient: true },
  postVor: { base: appConfig.newVor, contentType: jsonType, auth: 'partner', signed: true },
  postServiceCenter: { base: appConfig.newServiceCenter, contentType: jsonType, auth: 'mall', signed: true },
  postZT: { base: appConfig.ztUrl, contentType: formType, auth: 'none' },
  promotionPost: { base: appConfig.promotion, contentType: jsonType, auth: 'promotion', signed: true },
  promotionProxyPost: {
    base: appConfig.promotionProxy,
    contentType: jsonType,
    auth: 'promotion',
    signed: true,
  },
} satisfies Record<string, Server>

export interface SendOptions {
  contentType?: string
  /** The request creates or pays something: its answer is worth waiting for. */
  write?: boolean
  /** Covers the page with "加载中..." while it runs. */
  loading?: boolean
  /** The partner's operation, for `postVor`. */
  service?: string
}

const short = 6_000
const long = 60_000
const suspended = '您好，您的账号已暂停使用，如有疑问请联系平台客服。'

/** A text in the middle of the screen; taps wait until it is gone. */
export const tipToast = (text: string, duration = 2000) => toast(text, { mask: true, duration })

/**
 * The requests of all servers but the portal and the meal coupons. Each gives the reply's body, and fails with
 * `Told` once the user has read why.
 */
export function createHttplive(navigation: Navigation) {
  async function send<Data>(server: Server, path: string, data: RequestData, options: SendOptions = {}) {
    const { contentType = server.contentType, write, loading, service } = options
    const signature = server.signed && signParams(data)
    const token = authorisation[server.auth](path)
    if (loading) showLoading('加载中...')
    try {
      const reply = await request({
        url: server.base + path,
        method: server.method ?? 'POST',
        data: data ?? {},
        contentType,
        timeout: server.patient || write ? long : short,
        headers: {
          ...(signature && { 'x-signature': signature }),
          ...(token && { Authorization: token }),
          ...(service && { service }),
        },
      })
      if (loading) hideLoading()
      return reply.data as ApiEnvelope<Data>
    } catch (error) {
      if (!(error instanceof NoReply)) throw error
      if (loading) hideLoading()
      void tipToast('请求失败')
      throw new Told()
    }
  }

  const plain =
    (server: Server) =>
    <Data = unknown>(path: string, data?: RequestData, options?: SendOptions) =>
      send<Data>(server, path, data, options)

  /** A suspended account is told so, here once for all pages. */
  async function promotionProxyPost<Data = unknown>(path: string, data?: RequestData, options?: SendOptions) {
    return notSuspended(await send<Data>(servers.promotionProxyPost, path, data, options))
  }

  function notSuspended<Data>(reply: ApiEnvelope<Data>) {
    if (String(reply.code) !== '-101') return reply
    void tipToast(suspended)
    throw new Told(suspended, reply)
  }

  return {
    /** The mall's server. An ended sign-in leads to login; the refusal of a guest is the page's own matter. */
    async post<Data = unknown>(path: string, data?: RequestData, options?: SendOptions) {
      const wasSignedIn = Boolean(getStored('token'))
      const reply = await send<Data>(servers.post, path, data, options)
      if (wasSignedIn && reply.success === false && isLoginExpired(reply.code)) void navigation.signInAgain()
      return reply
    },
    scanOrderPost: plain(servers.scanOrderPost),
    postSY: plain(servers.postSY),
    getSY: plain(servers.getSY),
    getDornik: plain(servers.getDornik),
    /** The second agent server is asked for with the number 2. */
    postDornik: <Data = unknown>(path: string, data?: RequestData, which?: number | false) =>
      send<Data>(which === 2 ? servers.postDornikPing : servers.postDornik, path, data),
    postVor: plain(servers.postVor),
    postServiceCenter: plain(servers.postServiceCenter),

    /** Gives the payload alone; a refusal is told and fails. */
    async postZT<Data = unknown>(path: string, data?: RequestData, options?: SendOptions) {
      const reply = await send<Data>(servers.postZT, path, data, options)
      if (String(reply.code) === '200') return reply.data
      void tipToast(reply.message)
      throw new Told(reply.message, reply)
    },

    promotionProxyPost,
    async promotionPost<Data = unknown>(path: string, data?: RequestData, options?: SendOptions) {
      const reply = notSuspended(await send<Data>(servers.promotionPost, path, data, options))
      if (!isLoginExpired(reply.code)) return reply
      dropStored('promotionToken', 'user')
      void toast(reply.message)
      void navigation.signInAgain()
      throw new Told(reply.message, reply)
    },

    /** Uploads all files at once and gives the replies of those that arrived, in the order of the files. */
    async fileUpload<Data = unknown>(path: string, fields: { fileArr: string[] } & Record<string, unknown>) {
      if (!fields.fileArr.length) return []
      const signature = signParams(fields)
      const token = getStored('token')
      showLoading('加载中...')
      const replies = await Promise.all(
        fields.fileArr.map(async (file) => {
          try {
            const reply = await upload({
              url: appConfig.baseUrl + path,
              path: file,
              fields,
              headers: { 'x-signature': signature, ...(token && { Authorization: token }) },
            })
            return reply.data as ApiEnvelope<Data>
          } catch {
            return undefined
          }
        }),
      )
      hideLoading()
      if (replies.includes(undefined)) void tipToast('上传失败')
      return replies.filter((reply) => reply?.success === true) as ApiEnvelope<Data>[]
    },
  }
}
