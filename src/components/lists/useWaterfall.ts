import { computed, shallowReactive, watch } from 'vue'

/** Width by height of pictures that have been measured, by address. */
const ratios = shallowReactive(new Map<string, number>())

const usual = 3 / 4
const [tallest, widest] = [0.6, 1.5]
/** A picture that takes longer is shown in the usual shape, and those below it need not wait. */
const patience = 1000

function measure(address: string) {
  const picture = new Image()
  const settle = () => {
    if (ratios.has(address)) return
    const ratio = picture.naturalWidth / picture.naturalHeight || usual
    ratios.set(address, Math.min(widest, Math.max(tallest, ratio)))
  }
  picture.onload = picture.onerror = settle
  setTimeout(settle, patience)
  picture.src = address
}

/**
 * Cards in two columns, each with its picture in the picture's own shape. A card goes where there is more room, and
 * stays there when others follow.
 *
 *   const columns = useWaterfall(() => list.rows, { picture: (video) => video.cover, text: () => 0.3 })
 *   <ul v-for="(cards, index) in columns" :key="index">
 *     <li v-for="{ item, ratio } in cards" :key="item.id">…
 */
export function useWaterfall<Item>(
  items: () => Item[],
  card: {
    picture: (item: Item) => string
    /** Width by height of the pictures, where these are cut to a shape. */
    ratio?: (item: Item) => number
    /** Height of what stands under the picture, in widths of the card. */
    text: (item: Item) => number
  },
) {
  const asked = new Set<string>()
  function ask(address: string) {
    if (asked.has(address) || ratios.has(address)) return
    asked.add(address)
    measure(address)
  }
  if (!card.ratio) watch(items, (now) => now.forEach((item) => ask(card.picture(item))), { immediate: true })

  return computed(() => {
    const columns: { item: Item; ratio: number }[][] = [[], []]
    const heights = [0, 0]
    for (const item of items()) {
      const ratio = card.ratio ? card.ratio(item) : ratios.get(card.picture(item))
      // The next ones wait for it, or they would change places.
      if (!ratio) break
      const column = heights[0]! <= heights[1]! ? 0 : 1
      columns[column]!.push({ item, ratio })
      heights[column]! += 1 / ratio + card.text(item)
    }
    return columns
  })
}
