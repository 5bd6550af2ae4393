/** Whether dotted version `a` is newer than `b`. If all common parts are equal, the longer version is newer. */
export function isVersionNewer(a: string | number, b: string | number) {
  if (!a || !b) return false
  const [left, right] = [a, b].map((version) => String(version).split('.').map(Number)) as [
    number[],
    number[],
  ]
  for (const [index, part] of left.slice(0, right.length).entries()) {
    const other = right[index]!
    if (Number.isNaN(part) || Number.isNaN(other)) return false
    if (part !== other) return part > other
  }
  return left.length > right.length
}
