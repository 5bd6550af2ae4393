import { userEvent } from '@testing-library/user-event'
import { fireEvent, screen } from '@testing-library/vue'
import { expect, it, vi } from 'vitest'
import { actionSheet, modal, pressBack, topPage } from '@/kit'
import { openApp } from './openApp'

const focused = () => document.activeElement?.textContent?.trim()
const escape = () => fireEvent.keyDown(document.activeElement ?? document, { key: 'Escape' })

it('traps the focus in the top layer and restores it afterwards', async () => {
  const { see, tap, gone, page } = await openApp('/pages_login/index')
  const link = await see('忘记密码？')
  link.focus()
  await tap('同意协议')
  const question = await see('阅读并同意以下协议')
  await vi.waitFor(() => expect(document.activeElement?.contains(question)).toBe(true))
  expect(link.closest('[inert]')).not.toBeNull()

  // The app's action sheet covers the page's dialog.
  const sheet = actionSheet(topPage(), ['拍照', '从相册选择'])
  await see('拍照')
  await vi.waitFor(() => expect(question.closest('[inert]')).not.toBeNull())
  await escape()
  expect(await sheet).toBeUndefined()
  await vi.waitFor(() => expect(document.activeElement?.contains(question)).toBe(true))

  await escape()
  await gone('阅读并同意以下协议')
  await vi.waitFor(() => expect(focused()).toBe('忘记密码？'))
  expect(page().querySelector('[inert]')).toBeNull()
})

it('moves the focus to a question, and describes it by its text', async () => {
  const { tap } = await openApp('/pages_login/index')
  const questionInFocus = (name: string, description: string | RegExp) =>
    vi.waitFor(() =>
      expect(screen.getByRole('alertdialog', { name, description })).toBe(document.activeElement),
    )
  void modal(topPage(), { title: '温馨提示', content: '请先实名认证' })
  await questionInFocus('温馨提示', '请先实名认证')
  await tap('取消')
  await tap('同意协议')
  await questionInFocus('阅读并同意以下协议', /使用登录功能需先阅读/)
})

it('closes one layer per back press, and keeps dialogs that need an answer', async () => {
  const { see, tap, at } = await openApp('/pages_login/index')
  await tap('忘记密码？')
  await at('/pages_login/retrieve')
  const confirmed = modal(topPage(), { content: '请更新', showCancel: false })
  expect(pressBack()).toBe(false)
  await see('请更新')
  await tap('确定')
  expect(await confirmed).toBe(true)
  expect(pressBack()).toBe(true)
  await at('/pages_login/index')
})

it('opens a picker from its row with the keyboard', async () => {
  const { see } = await openApp('/pages_other/address/add', { as: 'shopper' })
  const row = await see('请选择所在省市区')
  row.focus()
  await userEvent.setup({ delay: null }).keyboard('{Enter}')
  await see('浙江省')
})

it('shows the page name in the document title', async () => {
  const { tap, at } = await openApp('/pages/index', { as: 'shopper' })
  expect(document.title).toBe('我的 - TavixAI智能商城')
  await tap('购物车')
  await at('/pages/shopCart')
  await vi.waitFor(() => expect(document.title).toBe('购物车 - TavixAI智能商城'))
})
