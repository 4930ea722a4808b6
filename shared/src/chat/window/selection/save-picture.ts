import { showGlobalToast } from '@/design/theme';
import { saveFileCrossPlatform } from '@/platform/files';
import { nativeServices } from '@/platform/native-services';

/** Downloads a PNG data URL; on phones saves it to the photos. Notifies the user; returns false if it was not saved. */
export async function savePicture(picture: string): Promise<boolean> {
  const base64 = picture.slice(picture.indexOf(',') + 1);
  const filename = `chat-share-${Date.now()}.png`;
  const { photos } = nativeServices();
  if (!photos) {
    // Cancelled, or `saveFileCrossPlatform` has already shown the error.
    if (!(await saveFileCrossPlatform({ base64, filename, mimeType: 'image/png' }))) return false;
    showGlobalToast('图片已下载', 'success');
    return true;
  }
  try {
    if (!(await photos.isPermitted())) {
      showGlobalToast('需要相册权限才能保存图片', 'error');
      return false;
    }
    await photos.save({ filename, base64 });
    showGlobalToast('图片已保存到相册', 'success');
    return true;
  } catch (error) {
    console.error('saveShareImagePreview', error);
    showGlobalToast('保存失败', 'error');
    return false;
  }
}
