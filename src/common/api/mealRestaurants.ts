import type { ListPage, PagingByNo } from '../reply'
import { json, mall2, meal, quiet } from './endpoint'
import type { Yuan } from './goods'

/** What every card of a restaurant tells, where its server knows it. */
export interface RestaurantGlimpse {
  name: string
  logoUrl?: string
  /** Addresses joined by ",": its dishes and rooms. */
  imageUrl?: string
  address?: string
  businessStartTime?: string
  businessEndTime?: string
  /** From 1 to 5. */
  score?: number
  /** What one person pays. */
  averagePrice?: Yuan
  cuisine?: string
}

export interface NearbyRestaurant extends RestaurantGlimpse {
  id: string
  phone?: string
  /** In metres, from the place that was asked for. */
  distance?: number
}

export interface RestaurantQuery extends PagingByNo {
  /** Empty for all. */
  shopName: string
  distance: ''
  latitude: number | string
  longitude: number | string
}

export interface Restaurant extends RestaurantGlimpse {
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
  /** Where it takes money by bank transfer. */
  companyName?: string
  bankName?: string
  bankCardCode?: string
  superBankCode?: string
}

/** Percentages by which money becomes coupons, and what it costs to take money out. */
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
  /** Its price; the servers spell it so. */
  actualPrivice: Yuan
}

/** The coupon of a restaurant; `price` is what one is worth there. */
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

/** Restaurants, which the mall lists and the server of the meal coupons describes. */
export const mealRestaurantsApi = {
  /** The nearest first. */
  listRestaurants: mall2<ListPage<NearbyRestaurant>, RestaurantQuery>('/api/mobile/restaurant/page', json),
  mealQueryShop: meal<Restaurant | null, { id: string }>('/queryShop/1', quiet),
  mealPageShopDishes: meal<ListPage<Dish>, PagingByNo & ShopId>('/pageShopDishes/1', quiet),
  mealQueryAlbum: meal<{ id: string; picture: string }[], ShopId>('/queryAlbum/1', quiet),
  mealRates: meal<MealRates | null>('/getPlatformConfigurationApp/1', quiet),
  mealGetProductByShopId: meal<MealProduct | null, { id: string }>('/getProductByShopId/1', quiet),

  /** Adds a restaurant to the user's favourites (`deleted` 0) or takes it out (1). */
  mealCollection: meal<null, ShopId & { deleted: 0 | 1 }>('/collection/1'),
  /** Above 0 it is one of them. */
  mealCollected: meal<number, ShopId>('/collection/info/1', quiet),
  listCollected: meal<ListPage<CollectedRestaurant>, PagingByNo & { shopName: string }>(
    '/collection/list/1',
    quiet,
  ),
}
