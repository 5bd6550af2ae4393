export const publishingSteps = ['选择分类', '填写基本信息', '设置规格参数', '发布成功'] as const
