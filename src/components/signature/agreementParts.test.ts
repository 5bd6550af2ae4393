import { expect, it } from 'vitest'
import { agreementParts } from './agreementParts'

it('keeps the numbers of clauses, the pictures, the headings and the tables of an agreement', () => {
  const agreement = document.body.appendChild(document.createElement('div'))
  agreement.innerHTML = `
    <h2>合作协议</h2>
    <p>甲方：<b>山海</b>鲜生<br>乙方：云上</p>
    <ol start="3"><li>按时发货</li><li><p>包退</p></li></ol>
    <ul><li>附则</li></ul>
    <table><tr><td>保证金</td><td>1000</td><td>2000</td></tr></table>
    <pre style="white-space: pre">开户行：招商银行
账号：6225</pre>
    <img src="https://mall.example/seal.png">
    <p style="display: none">备注</p>`
  const parts = agreementParts(agreement, 335)
  agreement.remove()
  expect(parts.map((part) => ('text' in part ? part.text : 'picture' in part && part.picture))).toEqual([
    '合作协议',
    '甲方：山海鲜生',
    '乙方：云上',
    '3. 按时发货',
    '4. 包退',
    '• 附则',
    '保证金 1000 2000',
    '开户行：招商银行',
    '账号：6225',
    'https://mall.example/seal.png',
  ])
  expect(parts[0]).toMatchObject({ weight: 600 })
})
