/** Popular cities, with the coordinates of their centre. */
export const hotCities: Record<string, string> = {
  北京市: '116.46,39.92',
  全国: '',
  深圳市: '114.07,22.62',
  上海市: '121.48,31.22',
  广州市: '113.23,23.16',
  杭州市: '120.19,30.26',
  南京市: '118.78,32.04',
  成都市: '104.06,30.67',
  武汉市: '114.31,30.52',
}
