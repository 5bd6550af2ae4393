import { reactive, watch } from 'vue'
import { toast } from '@/kit'
import { debounce } from '@/common/debounce'
import type { BankRegion } from '@/common/places/bankRegions'
import { responseOf, type ApiResponse } from '@/common/reply'
import { pointAt } from '../forms/pointAt'
import { useFormState } from '../useFormState'

/** Who changes his card, as the server knows him. */
export interface CardHolder {
  userId: string
  realName: string
  idNumber: string
  /** Registered with the account; the code goes there. */
  phone: string
}

export interface NewCard {
  bankCardNumber: string
  bankName: string
  bankId: string
  openBranch: string
  /** The one that the bank knows. */
  phone: string
  region?: BankRegion
  /** Of the account that pays to the card, where its server asks for one. */
  password: string
}

export interface CardChange {
  idNumber: string
  card: NewCard
  /** Addresses of the holder's picture with his identity card, and of his signature. */
  idCardPhoto: string
  signedImage: string
  applyReason: string
}

/** Knows banks and their branches. */
export interface BankServer {
  findBank: (bankCardNumber: string) => ApiResponse<{ bankName: string; bankId: string } | null>
  /** It takes a bank by the name that somebody writes: what it finds itself only helps him. */
  takesNames?: boolean
  listBranches: (card: NewCard, region: BankRegion) => ApiResponse<string[]>
  /** It lists only the branches that match the text in `openBranch`, so that each new text is looked up. */
  searchesBranches?: boolean
  /** What the account's password is called. */
  password?: string
  /** How it names cities. */
  cities?: 'title' | 'short'
}

/** The requests of the server that keeps the card. */
export interface CardChangeServer extends BankServer {
  /** Sends the code that proves who asks, where the mall's own does not serve. */
  sendCode?: (phone: string) => ApiResponse<unknown>
  verifyIdentity: (identity: { code: string; idNumber: string }) => ApiResponse<unknown>
  checkCard: (idNumber: string, card: NewCard) => ApiResponse<unknown>
  /** Whether a signature can be read, where the server looks at it first. */
  acceptSignature?: (address: string) => ApiResponse<unknown>
  commit: (change: CardChange) => ApiResponse<unknown>
  /** Whether a change waits for its review. */
  isWaiting: () => Promise<boolean>
}

interface CardDetails {
  bank: string
  branch: string
  number: string
}

/** What became of a change. */
export interface CardReview {
  createdAt: string
  /** Why it was refused. */
  reason?: string | null
  before: CardDetails
  after: CardDetails
}

/** The new card while it is written down: its number tells the bank, bank and region the branches. */
export function useNewCard(server: BankServer, former: Partial<NewCard> = {}) {
  const first: NewCard = {
    bankCardNumber: '',
    bankName: '',
    bankId: '',
    openBranch: '',
    phone: '',
    password: '',
    ...former,
  }
  const card = useFormState('card', first, ['password'])
  const known = reactive({ branches: [] as string[], findBank })

  /** Gives what a server knows, and tells the person why it knows nothing. */
  async function learn<Data>(asked: ApiResponse<Data>) {
    const reply = await responseOf(asked)
    if (reply?.success) return reply.data
    if (reply) void toast(reply.message)
    return undefined
  }

  /** The number whose bank is being looked up. */
  let finding: { number: string; found: Promise<void> } | undefined
  async function ask(number: string) {
    const bank = await learn(server.findBank(number))
    if (number !== card.bankCardNumber) return
    finding = undefined
    if (bank && !card.bankName) Object.assign(card, { bankName: bank.bankName, bankId: bank.bankId })
  }
  /** When the number has been written, and before the card is checked. Answers whether the bank is known. */
  async function findBank() {
    const number = card.bankCardNumber
    if (number && !card.bankId) {
      if (finding?.number !== number) finding = { number, found: ask(number) }
      await finding.found
    }
    return Boolean(server.takesNames || card.bankId)
  }

  watch(
    () => card.bankCardNumber,
    () => Object.assign(card, { bankName: '', bankId: '', openBranch: '' }),
  )
  watch(
    () => card.region,
    () => (card.openBranch = ''),
  )
  async function loadBranches() {
    const { bankId, region, openBranch } = card
    if (!bankId || !region) return
    const branches = await learn(server.listBranches(card, region))
    const isOutdated =
      bankId !== card.bankId ||
      region !== card.region ||
      (server.searchesBranches && openBranch !== card.openBranch)
    if (branches && !isOutdated) known.branches = branches
  }
  watch(
    [() => card.bankId, () => card.region],
    () => {
      known.branches = []
      void loadBranches()
    },
    { immediate: true },
  )
  const searchBranches = debounce(() => void loadBranches())
  watch(
    () => card.openBranch,
    (branch) => server.searchesBranches && !known.branches.includes(branch) && searchBranches(),
  )

  /** Answers whether everything has been written; else it says what lacks. */
  function isComplete() {
    if (!card.bankCardNumber || !(server.takesNames || card.bankName))
      return pointAt('number', '请输入银行卡号')
    if (!card.bankName) return pointAt('bank', '请填写银行完整名称；如：中国工商银行')
    if (!card.region) return pointAt('region', '请选择开户所在地')
    if (!card.openBranch.trim()) return pointAt('branch', '请选择开户行名称')
    if (!card.phone) return pointAt('phone', '请输入预留电话')
    if (server.password && !card.password) return pointAt('password', `请输入${server.password}`)
    return true
  }

  const { password, cities, takesNames } = server
  return { card, known, isComplete, password, cities, takesNames }
}
