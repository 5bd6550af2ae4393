import {
  coverPage,
  faceMetaInfo,
  failureText,
  modal,
  toast,
  usePageState,
  usePage,
  verifyFace,
  type FaceCheckCode,
} from '@/kit'
import { responseOf, isLoginExpired, type ApiResponse } from '@/common/reply'
import { useSubmit } from '../useSubmit'

interface FaceCheck {
  /** Asks a server to allow a check; it gives the check's id. Nothing comes when the person has been told why. */
  start: (metaInfo: Record<string, unknown>) => ApiResponse<string>
  /** Has the server look up how the check ended. */
  result: (certifyId: string) => ApiResponse<unknown>
  /** After the person has read how it ended. Who has had his tries of the day was not `allowed` to begin. */
  ended: (passed: boolean, allowed: boolean) => unknown
  /** Other words for some outcomes. */
  words?: Partial<Record<FaceCheckCode, string>>
  /** The page itself shows what the server has said of it. */
  quiet?: boolean
}

const outcomes: Partial<Record<FaceCheckCode, string>> = {
  1001: '系统错误！请重新验证~',
  1003: '验证中断！请重新验证~',
  2002: '网络错误！请重新验证~',
  2003: '客户端设备时间错误!',
  2006: '实名认证未通过',
}

const covered = <Data>(text: string, asked: Promise<Data>) => asked.finally(coverPage(text))

/**
 * Proves by his face that a person is who he says. The camera must have been allowed (`askPermission`).
 *
 *   const check = useFaceCheck({ start: api.initFaceVerify, result: …, ended: (passed) => … })
 *   <button :disabled="check.busy" @click="check()">
 */
export function useFaceCheck({ start, result, ended, words, quiet }: FaceCheck) {
  const page = usePage()
  /** Whoever has left meanwhile looks at something else. */
  const isHere = () => page.place === 'top'
  const end = (passed: boolean, allowed = true) => isHere() && ended(passed, allowed)
  const tell = (content: string) => modal({ title: '温馨提示', content, showCancel: false })

  /** The check that he has passed, until the server has said so: nobody does it again because an answer was lost. */
  const passed = usePageState('faceCheck', '')

  /** Lets him show his face; an end that is no pass he has been told. */
  async function film() {
    const metaInfo = await faceMetaInfo().catch(
      (error: unknown) => void toast(failureText(error, '认证失败，请重试')),
    )
    if (!metaInfo) return
    const allowed = await covered('正在认证中...', start(metaInfo))
    if (!allowed || !isHere()) return
    if (!allowed.success && isLoginExpired(allowed.code)) return
    if (!allowed.success) {
      await modal({ content: allowed.message, showCancel: false, confirmText: '知道了' })
      return end(false, false)
    }
    const code = await verifyFace(allowed.data)
    if (code === 1000) return void (passed.value = allowed.data)
    await tell({ ...outcomes, ...words }[code] ?? `认证失败（${code}）`)
    return end(false)
  }

  return useSubmit(async () => {
    if (!passed.value) await film()
    if (!passed.value) return
    const confirm = () => responseOf(covered('提交结果查询中...', result(passed.value)))
    let confirmed = await confirm()
    while (!confirmed && (await modal({ content: '网络不良，认证结果尚未确认', confirmText: '重试' })))
      confirmed = await confirm()
    if (!confirmed) return
    passed.value = ''
    if (!quiet) await tell(confirmed.success ? '认证通过' : confirmed.message)
    return end(confirmed.success)
  })
}
