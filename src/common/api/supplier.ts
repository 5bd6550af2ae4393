import { post } from './endpoint'

export const supplierApi = {
  querySupplierOrderDetail: post<unknown, { serialNumber: string }>('/api/supplier/order/queryOrderDetail', {
    contentType: 'application/x-www-form-urlencoded;charset=UTF-8',
  }),
}
