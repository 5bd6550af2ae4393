import type { PermissionId } from '@/kit'

/** The name in the explanation: the mall's, or that of live rooms. */
export type PermissionRequester = 'Tavix' | 'Kelvo'

interface PermissionText {
  /** Name of the permission in the explanation's title. */
  title: string
  /** Name of the permission in the message after a refusal. */
  name: string
  content: string
}

const texts: Record<PermissionId, PermissionText> = {
  WRITE_EXTERNAL_STORAGE: {
    title: '存储空间/照片',
    name: '设备储存',
    content:
      '便于您使用该功能上传您的照片/图片/视频及用于更换头像、意见反馈、保存相册、发布商品/分享、下载与客服沟通等场景中读取和写入相册和文件内容。',
  },
  ACCESS_FINE_LOCATION: {
    title: '地理位置',
    name: '设备定位',
    content: '便于应用程序可以提供基于位置的服务、定位导航、附近搜索等功能。',
  },
  CAMERA: {
    title: '相机/摄像头',
    name: '相机/摄像头',
    content:
      '便于您使用该功能进行扫码(扫描商品二维码)/拍照上传您的照片/视频及用于更换头像、意见反馈、保存相册、发布商品/动态、下载与客服沟通等场景中使用',
  },
  RECORD_AUDIO: {
    title: '麦克风',
    name: '麦克风',
    content: '便于您使用该功能进行录音、语音通话、发布语音、与客服语音沟通等场景中使用',
  },
  CALL_PHONE: {
    title: '拨打/管理电话',
    name: '拨打/管理电话',
    content: '便于您使用该功能联系买家、骑手或者客服、业务经理与联系等场景下使用',
  },
}

/** Live rooms do not scan codes, so their text does not mention it. */
const liveCamera =
  '便于您使用该功能拍照上传您的照片/视频及用于更换头像、意见反馈、保存相册、发布商品/动态、下载与客服沟通等场景中使用'

export function permissionText(id: PermissionId, requester: PermissionRequester): PermissionText {
  const { title, name, content } = texts[id]
  return {
    title: `${requester}对${title}权限申请说明`,
    name,
    content: id === 'CAMERA' && requester === 'Kelvo' ? liveCamera : content,
  }
}
