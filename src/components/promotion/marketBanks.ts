import { bindApi } from '@/common/api/endpoint'
import { promotionAccountApi } from '@/common/api/promotionAccount'
import { $encryptParamsText } from '@/common/cipher'
import type { Services } from '@/common/services'
import type { BankServer } from '../bankCard/cardChange'

const nowhere = { realName: '', bankProvince: '', bankCity: '', keyword: '', page: 1 } as const

/** The promotion market's bank lookup, for the form that changes the bank card. */
export function marketBanks(services: Services, realName: () => string | undefined): BankServer {
  const { queryBank } = bindApi(promotionAccountApi, services)
  return {
    password: '管理密码',
    cities: 'short',
    takesNames: true,
    searchesBranches: true,
    async findBank(number) {
      const reply = await queryBank({ ...nowhere, bankNumber: $encryptParamsText(number) })
      if (!reply.success) return reply
      const bank = reply.data?.data?.[0]?.bank
      return { ...reply, data: bank ? { bankName: bank, bankId: bank } : null }
    },
    async listBranches({ bankCardNumber, bankName, openBranch }, [province, city]) {
      const reply = await queryBank({
        bankNumber: $encryptParamsText(bankCardNumber),
        realName: $encryptParamsText(realName()),
        bankProvince: province.name,
        bankCity: city.name,
        keyword: openBranch.trim() || bankName,
        page: 1,
      })
      return reply.success ? { ...reply, data: (reply.data?.data ?? []).map(({ lName }) => lName) } : reply
    },
  }
}
