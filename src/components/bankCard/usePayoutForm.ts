import { reactive, watch } from 'vue'
import { usePageState } from '@/kit'
import type { PayoutCard } from '@/common/api/bankCards'

/** The state of a `<payout-card-form>`. It survives a reload. */
export function usePayoutForm() {
  const savedCard = usePageState<Partial<PayoutCard>>('card', {})
  const card: PayoutCard = reactive({
    realName: '',
    idCardNo: '',
    branch: '',
    bank: '',
    bankCardNo: '',
    reservePhone: '',
    ...savedCard.value,
  })
  watch(card, () => (savedCard.value = { ...card }))
  return {
    card,
    /** Fills in the empty fields. */
    fill(values: Partial<PayoutCard> | null | undefined) {
      for (const name of Object.keys(card) as (keyof PayoutCard)[]) card[name] ||= values?.[name] ?? ''
    },
  }
}
