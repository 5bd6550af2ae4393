import { reactive, watch } from 'vue'
import { usePageState } from '@/kit'
import type { PayoutCard } from '@/common/api/bankCards'

/** The card to which earnings shall go, as it is written down in a `<payout-card-form>`. It outlives a reload. */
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
    /** Writes down what is known, where nothing stands yet. */
    fill(known: Partial<PayoutCard> | null | undefined) {
      for (const name of Object.keys(card) as (keyof PayoutCard)[]) card[name] ||= known?.[name] ?? ''
    },
  }
}
