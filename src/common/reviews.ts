/** How far something is that the mall looks at before it holds. Its services count in different ways. */

/** A shop, and the application for one. */
export const shopStates = { stopped: 0, inReview: 1, open: 2, refused: 3, cancelled: 4 } as const
export type ShopState = (typeof shopStates)[keyof typeof shopStates]

/** Papers and agreements that a shop has sent in. */
export const paperStates = { inReview: 0, approved: 1, refused: 2 } as const
export type PaperState = (typeof paperStates)[keyof typeof paperStates]

/** Another bank card in place of the one that is bound. */
export const cardStates = { inReview: 1, approved: 2, refused: 3 } as const
export type CardState = (typeof cardStates)[keyof typeof cardStates]
