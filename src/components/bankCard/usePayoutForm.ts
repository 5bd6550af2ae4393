import { reactive, watch } from 'vue'
import { usePageState } from '@/kit'
import type { PayoutCard } from '@/common/api/bankCards'

/** The state of a `<payout-card-form>`. It survives a reload. */
export function usePayoutForm() {
  const kept = usePageState<Partial<PayoutCard>>('card', {})
  const card: PayoutCard = reactive({
    realName: '',
    idCardNo: '',
    branch: '',
    bank: '',
    bankCardNo: '',
    reservePhone: '',
    ...kept.value,
  })
  watch(card, () => (kept.value = { ...card }))
  return {
    card,
    /** Fills in the empty fields. */
    fill(known: Partial<PayoutCard> | null | undefined) {
      for (const name of Object.keys(card) as (keyof PayoutCard)[]) card[name] ||= known?.[name] ?? ''
    },
  }
}
