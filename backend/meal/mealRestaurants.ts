/*
 * Serves the app's requests about restaurants: the nearby list comes from the mall, while details,
 * dishes, albums, coupon products and favourites come from the meal server. The handlers look a
 * restaurant up with restaurantOf and turn its fen into yuan with yuanNumber before replying.
 * Three of them refuse an unknown restaurant; the dish page and the album reply with an empty list
 * instead. Favourites require a signed-in user and live in the world's meals, so a change there
 * shows in the next list.
 */
import type {
  CollectedRestaurant,
  Dish,
  MealProduct,
  MealRates,
  NearbyRestaurant,
  Restaurant as RestaurantReply,
  RestaurantSummary,
} from '../../src/common/api/mealRestaurants'
import { metresBetween } from '../../src/common/places/place'
import { text, unused } from '../accepts'
import { yuanNumber } from '../money'
import { picture } from '../pictures'
import { form, json, mall, meal, mealSignedIn, ok, recordsPage, refuse } from '../servers'
import { mealsOf } from './mealsOf'
import { rates } from './records'
import { restaurantOf, restaurants, type Restaurant } from './restaurants'

/** Restaurants, open to guests. The mall lists those nearby; the server of the meal coupons provides the details. */

const summaryOf = (restaurant: Restaurant): RestaurantSummary => ({
  name: restaurant.name,
  logoUrl: restaurant.logo,
  imageUrl: [...restaurant.dishes.slice(0, 3).map(({ photo }) => photo), ...restaurant.photos].join(),
  address: restaurant.address,
  businessStartTime: restaurant.opens,
  businessEndTime: restaurant.closes,
  score: restaurant.score,
  averagePrice: yuanNumber(restaurant.perPerson),
  cuisine: restaurant.cuisine,
})

/**
 * Longitude comes first, in the text form that metresBetween receives. Both the form's texts and a
 * restaurant's numbers fit.
 */
const spot = ({ longitude, latitude }: { longitude: number | string; latitude: number | string }) =>
  `${longitude},${latitude}`

mall.post('/api/mobile/restaurant/page', json, unused({ distance: text }), (c) => {
  const { shopName = '', latitude = '', longitude = '', pageNo, pageSize } = form(c)
  // An empty shopName matches every restaurant, because every text includes ''. Name and cuisine
  // are joined, so a search for 火锅 also finds places whose name lacks the word.
  const near = restaurants
    .filter(({ name, cuisine }) => `${name}${cuisine}`.includes(shopName.trim()))
    .map((restaurant): NearbyRestaurant => ({
      ...summaryOf(restaurant),
      id: restaurant.id,
      phone: restaurant.phone,
      distance: Math.round(metresBetween(spot({ longitude, latitude }), spot(restaurant)) * 100) / 100,
    }))
    .sort((a, b) => (a.distance ?? 0) - (b.distance ?? 0))
  // A search by name covers all cities; otherwise only nearby restaurants are listed.
  const found = shopName ? near : near.filter(({ distance = 0 }) => distance < 50_000)
  // Paging comes after filtering and sorting, so that the pages follow distance across the whole
  // result.
  return ok(c, recordsPage(found, pageNo, pageSize))
})

meal.post('/queryShop/1', (c) => {
  const restaurant = restaurantOf(form(c).id)
  if (!restaurant) return refuse(c, '店铺不存在')
  const { name, cuisine, longitude, latitude, id } = restaurant
  const licence = (title: string, emoji: string) => picture.story(title, name, emoji, 7)
  return ok(c, {
    ...summaryOf(restaurant),
    shopId: id,
    shopPhone: restaurant.phone,
    longitude,
    latitude,
    description: `${cuisine}，人均约${yuanNumber(restaurant.perPerson)}元，营业至${restaurant.closes}。`,
    introduce: restaurant.story,
    businessImageUrl: licence('营业执照', '1f3db-fe0f'),
    foodBusinessLicenseUrl: licence('食品经营许可证', '1f9fe'),
    healthCertificate: licence('健康证', '1fa7a'),
    otherQualification: licence('消防安全检查合格', '1f9ef'),
    companyName: `${name.replace(/·.*/, '')}餐饮管理有限公司`,
    bankName: '中国建设银行股份有限公司',
    bankCardCode: `6217001210${id}00${id}`,
    superBankCode: '105100000017',
  } satisfies RestaurantReply)
})

// An unknown shopId gives an empty page here, not a refusal.
meal.post('/pageShopDishes/1', (c) => {
  const { shopId, pageNo, pageSize } = form(c)
  const dishes = restaurantOf(shopId)?.dishes ?? []
  const rows = dishes.map(({ id, name, photo, price }): Dish => ({
    id,
    name,
    picture: photo,
    actualPrivice: yuanNumber(price),
  }))
  return ok(c, recordsPage(rows, pageNo, pageSize))
})

meal.post('/queryAlbum/1', (c) => {
  // With an unknown shop both lists fall back to empty, so the undefined id never gets into a
  // picture's id.
  const { id, photos = [], dishes = [] } = restaurantOf(form(c).shopId) ?? {}
  const pictures = [...photos, ...dishes.slice(0, 4).map(({ photo }) => photo)]
  return ok(
    c,
    pictures.map((each, index) => ({ id: `${id}-${index}`, picture: each })),
  )
})

// These are the same rates that the server uses to work out the coupons won by an order, so a
// change to them reaches the app too.
meal.post('/getPlatformConfigurationApp/1', (c) => ok(c, rates satisfies MealRates))

meal.post('/getProductByShopId/1', (c) => {
  const restaurant = restaurantOf(form(c).id)
  if (!restaurant) return refuse(c, '店铺不存在')
  const { id, name, couponPrice } = restaurant
  // A couponPrice of 0 means that the restaurant sells no coupons. That is a success without data,
  // unlike the refusal for an unknown restaurant.
  if (!couponPrice) return ok(c)
  const product = {
    id: `P${id}`,
    shopId: id,
    shopName: name,
    name: `${name}餐券`,
    price: yuanNumber(couponPrice),
  }
  return ok(c, product satisfies MealProduct)
})

meal.post('/collection/info/1', mealSignedIn, (c) => {
  // Favourites hold ids as strings, so the shopId is converted before the comparison.
  const ids = mealsOf(c.var.world).favouritesOf(c.var.user)
  return ok(c, ids.includes(String(form(c).shopId)) ? 1 : 0)
})

meal.post('/collection/1', mealSignedIn, (c) => {
  const { shopId, deleted } = form<{ shopId: string; deleted: 0 | 1 }>(c)
  const restaurant = restaurantOf(shopId)
  if (!restaurant) return refuse(c, '店铺不存在')
  // This is the stored array itself, not a copy: the splice and unshift below are what saves the
  // change.
  const ids = mealsOf(c.var.world).favouritesOf(c.var.user)
  const at = ids.indexOf(restaurant.id)
  // Without the check of at, splice(-1, 1) would remove the last favourite when the restaurant is
  // not in the list.
  if (Number(deleted) === 1 && at >= 0) ids.splice(at, 1)
  // Adding twice leaves one entry, and the newest favourite goes to the front.
  if (Number(deleted) === 0 && at < 0) ids.unshift(restaurant.id)
  return ok(c)
})

meal.post('/collection/list/1', mealSignedIn, (c) => {
  const { shopName = '', pageNo, pageSize } = form(c)
  const { favouritesOf, collectorsOf } = mealsOf(c.var.world)
  const rows = favouritesOf(c.var.user).flatMap((id): CollectedRestaurant[] => {
    const restaurant = restaurantOf(id)
    // An id without a restaurant makes the condition true as well, so it is skipped like a name
    // that doesn't match.
    if (!restaurant?.name.includes(shopName.trim())) return []
    const { name, address, dishes } = restaurant
    const shopIcon = dishes[0]?.photo
    return [
      { shopId: id, shopName: name, shopIcon, shopAddress: address, collectorNum: collectorsOf(restaurant) },
    ]
  })
  return ok(c, recordsPage(rows, pageNo, pageSize))
})
