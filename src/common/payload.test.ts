import { expect, it } from 'vitest'
import { openPaths } from './api/openPaths'
import { readPayload } from './payload'

// Each API file declares the types of its own responses.
import.meta.glob(['./api/*.ts', '!./api/*.test.ts'], { eager: true })

it.each([
  ['numbers', { orderStatus: '5', canBuy: true }, { orderStatus: 5, canBuy: 1 }],
  ['flags', { is_default: '0', isPraise: 1 }, { is_default: false, isPraise: true }],
  ['ids', { orderId: 70001, phone: 13800000001 }, { orderId: '70001', phone: '13800000001' }],
  ['empty numbers and flags as missing', { shippingState: '', hasNextPage: '' }, {}],
  ['texts unchanged', { type: 'RECHARGE', remark: '' }, undefined],
  ['order numbers unchanged', { orderNumber: '202612271122334455' }, undefined],
  ['digits unchanged that a number would alter', { type: '01', quantity: '9007199254740993' }, undefined],
  ['amounts unchanged', { price: '12.50', totalAmount: 8 }, undefined],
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
  [
    'ids of 0 as missing',
    {
      list: [
        { id: 0, productId: 7 },
        { id: '0', parentId: 0 },
      ],
    },
    { list: [{ productId: '7' }, {}] },
  ],
  [
    'no id that a single row has',
    { list: [{ id: 0, name: '全部' }, { id: 1 }] },
    { list: [{ id: '0', name: '全部' }, { id: '1' }] },
  ],
  ['an empty text as no data', '', null],
])('converts %s', (_, sent, read) => {
  expect(readPayload(structuredClone(sent))).toEqual(read === undefined ? sent : read)
})

it('reads missing texts as empty where they are required, also in lists', () => {
  const bank = { superBankCode: '102', shortName: '' }
  expect(readPayload({ rows: [{ superBankCode: '102' }, bank] }, '/api/common/shop/listBank')).toEqual({
    rows: [bank, bank],
  })
  // The contents of encrypted data.
  expect(readPayload({ realName: '林小满' }, '/api/faceAuthentication-info')).toEqual({
    realName: '林小满',
    cardId: '',
  })
  // Two files declare this response, and only the first one with `pushUrl`.
  expect(readPayload({ pushUrl: {} }, '/portal/liveRoom/getByNo')).toMatchObject({ pushUrl: { rtmp: '' } })
})

it.each([
  ['/api/common/listAnchorGoods', [{ introduce: '0', price: '9.90' }], [{ introduce: false, price: 9.9 }]],
  ['/portal/short/clipInfo/getClipById', [{ introduce: '0' }], [{ introduce: '0' }]],
  [openPaths.vouchers.queryVoucherTypeFlag, '1', 1],
  ['/portal/short/AccountInfo/isFollowStatus', false, false],
  ['/api/live/getReservationState', '0', false],
])('converts fields to the types of their own response: %s', (path, sent, read) => {
  expect([readPayload(sent, path)]).toMatchObject([read])
})
