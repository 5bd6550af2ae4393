import { watch, type Component } from 'vue'
import Face from '~icons/ph/identification-card-duotone'
import Back from '~icons/ph/cardholder-duotone'
import Hand from '~icons/ph/hand-palm-duotone'
import Licence from '~icons/ph/certificate-duotone'
import { coverPage, toast } from '@/kit'
import { useApi } from '@/common/api/endpoint'
import { promotionWalletApi, type CompanyAccountForm } from '@/common/api/promotionWallet'
import { responseOf } from '@/common/reply'
import { usePictures } from '@/components/pictures/usePictures'

/** Photos of a company's documents. The identity card is read with text recognition. */
export function useDocuments(form: Omit<CompanyAccountForm, 'code'>) {
  const api = useApi(promotionWalletApi)
  const documentOf = (field: keyof typeof form, name: string, sign: Component) => ({
    field,
    name,
    sign,
    pictures: usePictures({ max: 1, form, field }),
  })
  const face = documentOf('fullFacePhoto', '身份证正面', Face)

  watch(
    () => form.fullFacePhoto,
    async (url) => {
      if (!url) return
      const uncover = coverPage('识别图片中')
      const reply = await responseOf(api.readIdCard({ cardType: 'face', url })).finally(uncover)
      if (!reply || form.fullFacePhoto !== url) return
      const read = reply.success ? reply.data?.success : undefined
      try {
        const { num = '', name = '' } = JSON.parse(read ?? '') as { num?: string; name?: string }
        Object.assign(form, { realName: name, cardId: num })
      } catch {
        Object.assign(form, { realName: '', cardId: '', fullFacePhoto: '' })
        face.pictures.list = []
        void toast('请上传正确的证件照片', { duration: 2000 })
      }
    },
  )

  return [
    face,
    documentOf('backFacePhoto', '身份证反面', Back),
    documentOf('handFacePhoto', '手持身份证', Hand),
    documentOf('businessLicense', '营业执照', Licence),
  ]
}
