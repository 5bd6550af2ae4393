import type { User } from './users'

/** Users signed in to one of the servers, by token. */
export function createSignIns() {
  const tokens = new Map<string, User>()
  return {
    issue(user: User, scheme = '') {
      const token = `${scheme}${crypto.randomUUID().replaceAll('-', '')}`
      tokens.set(token, user)
      return token
    },
    userOf: (token: string | undefined) => tokens.get(token ?? ''),
    tokensOf: (user: User) => [...tokens].flatMap(([token, owner]) => (owner === user ? token : [])),
    end: (token: string | undefined) => void tokens.delete(token ?? ''),
    endAllOf(user: User, but?: string) {
      for (const [token, owner] of tokens) if (owner === user && token !== but) tokens.delete(token)
    },
    endAll: () => tokens.clear(),
  }
}
