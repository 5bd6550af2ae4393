import { portal } from './endpoint'

type Account = { accountId: string }

/** Real name, bank card and pay password of a live account. */
export const realNameApi = {
  /** The real-name record; nothing while there is none. */
  getRealName: portal<unknown, Account>('/portal/realNameInfo/local', { method: 'GET' }),
  getRealNameInfo: portal<{ realName: string; idCardNo: string } | null, Account>(
    '/portal/realNameInfo/local/user/info',
  ),
  /** A `payPassword` that is not empty means that one is set. */
  realNameOrPaypassword: portal<{ payPassword: string } | null, Account>(
    '/portal/realNameInfo/local/user/realNameOrPaypassword',
  ),
  /** The code 8011 means that no card is bound. */
  getBankCard: portal<unknown, Account & { vrelUserId: string }>('/portal/realNameInfo/bank', {
    method: 'GET',
  }),
  getLocalBankCard: portal<unknown, Account>('/portal/realNameInfo/local/bank'),
}
