import { mall } from './endpoint'

/** A store where people can try things before they buy them. */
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
