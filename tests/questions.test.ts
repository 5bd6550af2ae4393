import { fireEvent } from '@testing-library/vue'
import { expect, it, vi } from 'vitest'
import { actionSheet, navigateBack, openPage, pressBack, topPage } from '@/kit'
import { requestSignature } from '@/components/signature/requestSignature'
import { openApp } from './openApp'
import { stubCanvas } from './sign'

type App = Awaited<ReturnType<typeof openApp>>

interface Question {
  address: string
  as?: string
  /** Changes the responses to requests whose paths end like this. */
  answers?: Record<string, object>
  open: (app: App) => unknown
  /** A text of the question. */
  text: string
  /** What its buttons request. */
  sends?: RegExp
  /** Whether nothing has changed that its buttons change. */
  isUntouched?: () => boolean
}

const isTicked = () => document.querySelector('.agreement-row .ticked') !== null

async function openTransfer({ tap, fill, see, page }: App) {
  await see('平台')
  await tap(page().querySelector('.cell-row button')!)
  await fill('请输入', '300')
  await tap('确认转出')
}

const questions: Record<string, Question> = {
  'a question before an order is cancelled': {
    address: '/pages_user/order/search?id=1',
    as: 'shopper',
    open: ({ tap }) => tap('取消订单'),
    text: '确定要取消此订单吗?',
    sends: /cancelMemberOrders/,
  },
  'a question whose left button continues a transfer': {
    address: '/pages_promotion/transferOut/quick',
    as: 'promoter',
    answers: { '/isOpenPublicAccount': { isSinglePenTen: true } },
    open: openTransfer,
    text: '去开通账户',
    sends: /insertOutGolden$/,
    isUntouched: () => !document.body.textContent?.includes('请输入管理密码'),
  },
  'a dialog whose left button withdraws a consent': {
    address: '/pages_login/index',
    async open({ tap }) {
      if (!isTicked()) {
        await tap('同意协议')
        await tap('已阅读并同意')
      }
      await tap('同意协议')
    },
    text: '阅读并同意以下协议',
    isUntouched: () => !document.querySelector('.agreement-row') || isTicked(),
  },
  'a dialog whose left button opens a page': {
    address: '/pages_promotion/transferOut/index',
    as: 'promoter',
    answers: {
      '/walletBalanceEnquiry': { isPayChannel: true, jsonObject: { walletUrl: 'https://bank.example' } },
      '/isOpenAccount': { openAccount: false, url: 'https://bank.example' },
    },
    async open({ see, tap }) {
      await see('货款账户')
      await tap('转出')
    },
    text: '暂不开通',
  },
  'a sheet in which the user enters something': {
    address: '/pages_live_app/wallet/recharge/recharge',
    as: 'shopper',
    open: ({ tap }) => tap(/^立即充值/),
    text: '选择支付方式',
    sends: /sign$/,
  },
  'a list of choices': {
    address: '/pages_other/noNetwork',
    open: () => void actionSheet(topPage(), ['拍摄', '从相册选择']),
    text: '拍摄',
  },
  'a signature pad': {
    address: '/pages_other/noNetwork',
    open() {
      stubCanvas()
      void requestSignature(topPage()!)
    },
    text: '请签名',
  },
}

const leave: Record<string, () => unknown> = {
  'a back press': pressBack,
  Escape: () => fireEvent.keyDown(document.activeElement ?? document, { key: 'Escape' }),
  async 'a tap beside it'() {
    const dialog = [...document.querySelectorAll('[role$=dialog]')].at(-1)!
    await fireEvent.click(dialog.querySelector('.above') ?? dialog)
    await fireEvent.click(dialog.parentElement!)
  },
  async 'a page that opens above'() {
    await openPage('/pages_other/feedBack')
    await navigateBack()
  },
  'the end of its page': () => navigateBack(),
}

it.each(Object.entries(questions))(
  'takes no way of leaving %s for an answer',
  async (_, { address, as, answers = {}, open, text, sends = /^$/, isUntouched = () => true }) => {
    const app = await openApp(address, {
      as,
      answers(answer, path) {
        const data = Object.entries(answers).find(([end]) => path.endsWith(end))?.[1]
        return data ? Response.json({ code: 200, success: true, data }) : answer
      },
    })
    const isOpen = () => document.body.textContent?.includes(text)
    for (const [way, leaveBy] of Object.entries(leave)) {
      await app.settle()
      if (!isOpen()) await open(app)
      await app.see(text)
      await app.settle()
      await leaveBy()
      await app.settle()
      if (way === 'the end of its page') expect(isOpen(), way).toBe(false)
      else expect(app.stack(), way).toEqual([address])
      const sent = app.requests.filter(({ path }) => sends.test(path))
      expect([way, sent, isUntouched()]).toEqual([way, [], true])
    }
  },
)

it('asks a question after a slow request only above the page that needs it', async () => {
  let respond = () => {}
  const app = await openApp('/pages_promotion/transferOut/quick', {
    as: 'promoter',
    async answers(answer, path) {
      if (!path.endsWith('/isOpenPublicAccount')) return answer
      await new Promise<void>((done) => (respond = done))
      return Response.json({ code: 200, success: true, data: { isSinglePenTen: true } })
    },
  })
  await openTransfer(app)
  await vi.waitFor(() => expect(app.requests.at(-1)?.path).toMatch(/isOpenPublicAccount$/))
  await openPage('/pages_other/feedBack')
  respond()
  await app.settle()
  expect(app.page().textContent).not.toContain('去开通账户')
  expect(document.querySelector('.feedback')!.textContent).toBe('')

  await navigateBack()
  await app.tap('不用了,下一步')
  await app.see('请输入管理密码')
})

it('asks about the clipboard only above the page whose address is copied', async () => {
  let respond: (() => void) | undefined
  const { tap, settle, gone, see } = await openApp('/pages_service/goodProductsZone/share', {
    as: 'promoter',
    stored: { Clipboard: false },
    async answers(answer, path) {
      if (path.endsWith('/generate-share-params')) await new Promise<void>((done) => (respond = done))
      return answer
    },
  })
  await tap('分享')
  await tap('H5分享')
  await vi.waitFor(() => expect(respond).toBeDefined())
  await openPage('/pages_other/feedBack')
  respond!()
  await settle()
  await gone('便于快捷复制粘贴文本内容')
  await navigateBack()
  await see('便于快捷复制粘贴文本内容')
})
