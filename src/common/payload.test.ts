import { expect, it } from 'vitest'
import { readPayload } from './payload'

it.each([
  ['numbers', { orderStatus: '5', canBuy: true }, { orderStatus: 5, canBuy: 1 }],
  ['flags', { is_default: '0', isPraise: 1 }, { is_default: false, isPraise: true }],
  ['ids', { orderId: 70001, phone: 13800000001 }, { orderId: '70001', phone: '13800000001' }],
  ['empty numbers as missing', { shippingState: '' }, {}],
  ['texts unchanged', { type: 'RECHARGE', remark: '' }, undefined],
  ['order numbers unchanged', { orderNumber: '202612271122334455' }, undefined],
  ['digits unchanged that a number would alter', { type: '01', quantity: '9007199254740993' }, undefined],
  [
    'amounts and payment channels unchanged',
    { price: '12.50', totalAmount: 8, channelCode: '40' },
    undefined,
  ],
  [
    'addresses without a protocol',
    {
      images: ['//cdn.example.com/a.jpg'],
      pictures: 'http://a.example/1.jpg,//b.example:80/2.jpg',
      content:
        '<img src="//cdn.example.com/a.jpg"><p style="background: url(//cdn.example.com/b.jpg)">1 // 2</p>',
    },
    {
      images: ['https://cdn.example.com/a.jpg'],
      pictures: 'http://a.example/1.jpg,https://b.example:80/2.jpg',
      content:
        '<img src="https://cdn.example.com/a.jpg"><p style="background: url(https://cdn.example.com/b.jpg)">1 // 2</p>',
    },
  ],
  ['null as missing', { list: [{ remark: null }, null] }, { list: [{}] }],
])('converts %s', (_, sent, read) => {
  expect(readPayload(structuredClone(sent))).toEqual(read ?? sent)
})
