import { fireEvent, within } from '@testing-library/vue'
import { addPictures } from './album'
import type { openApp } from './openApp'

export const publishingStep = (name: string) => `/pages_shop/myShop/utilities/publishGood/${name}`

/** Publishes goods from the workbench of a shop, as its merchant. */
export function publisher({ tap, see, fill, at, page }: Awaited<ReturnType<typeof openApp>>, name: string) {
  const inputOf = (label: string) => within(page()).findByLabelText(label)
  return {
    /** Fills the steps before the specifications. */
    async fillBasics() {
      await tap('发布商品')
      await tap('时令水果')
      await tap('下一步')
      await at(publishingStep('step_2'))
      await see('商品图片')
      await fill(page().querySelector('textarea')!, name)
      await addPictures({ tap }, 'front.png', 'cut.png')
      await tap(/^商品详情/)
      await at(publishingStep('addDetail'))
      const text = await see('商品详情内容')
      text.innerHTML = '<p>昼夜温差大，糖心看得见</p>'
      await fireEvent.input(text)
      await tap('完成')
      await at(publishingStep('step_2'))
      await tap('下一步')
      await at(publishingStep('step_3_1'))
    },
    async addValues(specification: string, ...values: string[]) {
      for (const value of values) {
        await tap(`添加${specification}的规格值`)
        await fill('请输入规格值', value)
        await tap('确定')
        await see(`删除${value}`)
      }
    },
    inputOf,
    async price(sku: string, values: Record<string, string>) {
      for (const [field, value] of Object.entries(values)) {
        const input = await inputOf(`${sku}${field}`)
        await fireEvent.update(input, value)
        await fireEvent.blur(input)
      }
    },
  }
}
