import type { ListPage, PagingByNo } from '../reply'
import { json, meal, post, quiet } from './endpoint'
import type { Yuan } from './goods'

/** The fields shown on every restaurant card, as far as the server sends them. */
export interface RestaurantSummary {
  name: string
  logoUrl?: string
  /** Pictures of dishes and rooms. URLs, joined by commas. */
  imageUrl?: string
  address?: string
  businessStartTime?: string
  businessEndTime?: string
  /** 1 to 5. @open */
  score?: number
  /** Average price per person. @open */
  averagePrice?: Yuan
  /** @open */
  cuisine?: string
}

export interface NearbyRestaurant extends RestaurantSummary {
  id: string
  phone?: string
  /** In metres, from the requested position. */
  distance?: number
}

export interface RestaurantQuery extends PagingByNo {
  /** Empty for all. */
  shopName: string
  distance: ''
  latitude: number | string
  longitude: number | string
}

export interface Restaurant extends RestaurantSummary {
  shopId: string
  shopPhone?: string
  longitude?: number
  latitude?: number
  description?: string
  introduce?: string
  businessImageUrl?: string
  foodBusinessLicenseUrl?: string
  healthCertificate?: string
  otherQualification?: string
  /** The account for bank transfers. */
  companyName?: string
  bankName?: string
  bankCardCode?: string
  superBankCode?: string
}

/** Percentages for the conversion of money to coupons, and the withdrawal fee. */
export interface MealRates {
  purchaseRate?: number | string
  purchaseCouponRatio?: number | string
  rechargeRate?: number | string
  rechargeCouponRatio?: number | string
  withdrawalHandlingFee?: number | string
}

export interface Dish {
  id: string
  name: string
  picture: string
  /** The price. The misspelling is the server's. */
  actualPrivice: Yuan
}

/** A restaurant's coupon. `price` is the value of one coupon. */
export interface MealProduct {
  id: string
  shopId: string
  shopName: string
  name: string
  price: Yuan
}

export interface CollectedRestaurant {
  shopId: string
  shopName: string
  shopIcon?: string
  shopAddress?: string
  collectorNum?: number
}

type ShopId = { shopId: string }

/** Restaurants. The mall's server lists them, the meal-coupon server has their details. */
export const mealRestaurantsApi = {
  /** Nearest first. */
  listRestaurants: post<ListPage<NearbyRestaurant>, RestaurantQuery>('/api/mobile/restaurant/page', json),
  mealQueryShop: meal<Restaurant | null, { id: string }>('/queryShop/1', quiet),
  mealPageShopDishes: meal<ListPage<Dish>, PagingByNo & ShopId>('/pageShopDishes/1', quiet),
  mealQueryAlbum: meal<{ id: string; picture: string }[], ShopId>('/queryAlbum/1', quiet),
  mealRates: meal<MealRates | null>('/getPlatformConfigurationApp/1', quiet),
  mealGetProductByShopId: meal<MealProduct | null, { id: string }>('/getProductByShopId/1', quiet),

  /** Adds a restaurant to the user's favourites (`deleted` 0) or removes it (1). */
  mealCollection: meal<null, ShopId & { deleted: 0 | 1 }>('/collection/1'),
  /** Above 0 when the restaurant is a favourite. */
  mealCollected: meal<number, ShopId>('/collection/info/1', quiet),
  listCollected: meal<ListPage<CollectedRestaurant>, PagingByNo & { shopName: string }>(
    '/collection/list/1',
    quiet,
  ),
}
