/** Who sells food shows more papers than others. */
const food = [2, 3, 5, 6, 7, 8]
export const sellsFood = (businessIds: (number | string)[]) =>
  businessIds.some((id) => food.includes(Number(id)))
