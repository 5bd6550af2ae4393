import type { PayoutCard } from '@/common/api/bankCards'
import { useDraft } from '../useDraft'

/** The card to which earnings shall go, as it is written down in a `<payout-card-form>`. */
export function usePayoutForm() {
  const empty: PayoutCard = {
    realName: '',
    idCardNo: '',
    branch: '',
    bank: '',
    bankCardNo: '',
    reservePhone: '',
  }
  const names = Object.keys(empty) as (keyof PayoutCard)[]
  const card = useDraft('payoutCard', empty, names)
  return {
    card,
    /** Writes down what is known already. Who has begun to write meanwhile means another card. */
    fill(known: Partial<PayoutCard> | null | undefined) {
      if (names.some((name) => card[name])) return
      for (const name of names) card[name] = known?.[name] ?? ''
    },
  }
}
