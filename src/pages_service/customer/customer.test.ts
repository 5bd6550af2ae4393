import { expect, it } from 'vitest'
import { openApp } from '../../../tests/openApp'

it('answers by a robot, then by a person, and loses nothing on the way', async () => {
  const { see, tap, fill, pass, lose, pull, page, settle, close } = await openApp('/pages_service/customer', {
    as: 'shopper',
  })
  await tap('怎么申请退款？')
  await see(/原路退回/)

  await tap('转人工')
  await see(/我是客服小麦/)
  lose('/chat/send')
  await fill('请输入你想咨询的内容...', '我的蜂蜜还没到')
  await tap('发送')
  await tap('发送失败，重新发送')
  await pass(4000)
  await see(/我已经记录下来了/)
  expect(page().textContent!.match(/我的蜂蜜还没到/g)).toHaveLength(1)

  pull('客服对用户说', '蜂蜜今天发出')
  await see('蜂蜜今天发出')
  pull('客服下班')
  await tap('立即留言')
  await fill('留言', '明天请回电话')
  lose('/chat/leave')
  await tap('确定')
  await see('请求失败')
  await settle()
  await tap('确定')
  await see('留言成功')
  await see('明天请回电话')
  expect(page().textContent!.match(/明天请回电话/g)).toHaveLength(1)
  await close()
})
