import { mall } from './endpoint'

/** A store where customers can try goods before buying. */
export interface ExperienceStore {
  shopImages: string
  shopName: string
  shopAddr: string
  lng: string
  lat: string
}

export const experienceApi = {
  listStores: mall<ExperienceStore[]>('/vrelSysConfig/storeExperience'),
}
