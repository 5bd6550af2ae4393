import { picture } from '../pictures'

/** The phone owner's accounts at WeChat, Apple and the carrier. Each proof of identity can be used once. */
export function createOutsideAccounts() {
  const proofs = new Map<string, string>()
  let holder = 1

  return {
    /** The phone's number. */
    number: '13800000001',
    weChat: () => ({ openId: `wx${holder}`, nickname: '小鱼', avatar: picture.avatar('1f42c', holder) }),
    apple: () => `apple${holder}`,
    /** Switches to another person's WeChat and Apple accounts. */
    change: () => void holder++,

    prove(id: string) {
      const proof = crypto.randomUUID()
      proofs.set(proof, id)
      return proof
    },
    provenBy: (proof: string | undefined) => proofs.get(proof ?? ''),
    spend: (proof: string | undefined) => void proofs.delete(proof ?? ''),
  }
}
