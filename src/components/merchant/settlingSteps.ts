/** Steps of the application for a shop. */
export const settlingSteps = ['绑定银行卡', '填写店铺信息'] as const
