import { reactive } from 'vue'
import type { PayoutCard } from '@/common/api/bankCards'

/** The card to which earnings shall go, as it is written down in a `<payout-card-form>`. */
export function usePayoutForm() {
  const card: PayoutCard = reactive({
    realName: '',
    idCardNo: '',
    branch: '',
    bank: '',
    bankCardNo: '',
    reservePhone: '',
  })
  return {
    card,
    /** Writes down what is known already. */
    fill(known: Partial<PayoutCard> | null | undefined) {
      for (const name of Object.keys(card) as (keyof PayoutCard)[]) card[name] = known?.[name] || card[name]
    },
  }
}
