import { newKey } from '@/kit'

/**
 * Lets a server do once what is asked for again because its answer got lost: the same wish goes out with the same key.
 * For words and reports; for money there is `useSubmitOnce`.
 *
 *   const addComment = useOnce(api.addComment)
 *   const reply = await addComment({ content })
 */
export function useOnce<Wish extends object, Reply>(
  send: (wish: Wish, onceKey: string) => Promise<Reply | undefined>,
) {
  let unsure: { words: string; key: string } | undefined
  return async (wish: Wish) => {
    const words = JSON.stringify(wish)
    if (unsure?.words !== words) unsure = { words, key: newKey() }
    const reply = await send(wish, unsure.key)
    if (reply) unsure = undefined
    return reply
  }
}
