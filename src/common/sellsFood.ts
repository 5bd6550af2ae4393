/** Business categories for food, which require additional documents. */
const food = [2, 3, 5, 6, 7, 8]
export const sellsFood = (businessIds: (number | string)[]) =>
  businessIds.some((id) => food.includes(Number(id)))
