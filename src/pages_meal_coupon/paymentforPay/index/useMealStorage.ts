import { toast } from '@/kit'
import { useApi } from '@/common/api/endpoint'
import { mealAccountApi } from '@/common/api/mealAccount'
import { Told } from '@/common/reply'
import { storeFile } from '@/common/uploads'

/** Sends pictures to where the server of the restaurants looks for them, and gives their public addresses. */
export function useMealStorage() {
  const api = useApi(mealAccountApi)

  function fail(words: string): never {
    void toast(words)
    throw new Told(words)
  }

  return async (path: string) => {
    const { data } = await api.mealUploadToken()
    if (!data?.token) return fail('文件上传token获取失败')
    return (await storeFile(path, data)) ?? fail('图片上传失败，请重试')
  }
}
