import type { WalletType } from '@/common/api/wallet'

/** The wallets of a shop, each with its withdrawal page. */
export const walletKinds: Record<WalletType, { name: string; transfer: string }> = {
  ORDINARY: { name: '普通', transfer: 'paymentList' },
  GENET: { name: '好收银', transfer: 'paymentList' },
  SCORECARD: { name: '提货券', transfer: 'list' },
}
