import { markRaw, shallowReactive, type Component } from 'vue'

/** Something that stands over all pages until it has been answered: a picture, a scanner, a screen of the phone. */
export interface Layer {
  id: number
  component: Component
  props: object
  answer: (value: never) => void
  back: () => void
}

export const layers = shallowReactive<Layer[]>([])
let lastId = 0

/** A component that ends with the event `answer`. */
type Answering<Props extends { onAnswer?: (value: never) => unknown }> = {
  default: Component & (new (...args: never[]) => { $props: Props })
}
type AnswerOf<Props> = Props extends { onAnswer?: (value: infer Answer) => unknown } ? Answer : never

/** Loads the component, shows it, and gives its answer. A back press answers with `onBack`; without it, the layer stays. */
export async function showLayer<Props extends { onAnswer?: (value: never) => unknown }>(
  load: () => Promise<Answering<Props>>,
  props: Omit<Props, 'onAnswer'>,
  ...onBack: [answer?: AnswerOf<Props>]
) {
  const component = markRaw((await load()).default)
  return new Promise<AnswerOf<Props>>((done) => {
    const id = ++lastId
    const answer = (value: AnswerOf<Props>) => {
      const at = layers.findIndex((layer) => layer.id === id)
      if (at >= 0) layers.splice(at, 1)
      done(value)
    }
    layers.push({
      id,
      component,
      props,
      answer,
      back: () => onBack.length && answer(onBack[0] as AnswerOf<Props>),
    })
  })
}
