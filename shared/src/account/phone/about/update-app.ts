import { createStore } from 'zustand';
import { getEnvVar } from '@/core/settings';
import { showGlobalToast } from '@/design/theme';
import { nativeServices } from '@/platform/native-services';
import type { NativeDownloads } from '@/platform/phone-services';
import { Platform } from '@/platform/platform';
import { appStoreAddress } from '../../download/site';
import { jpushService } from '../push/jpush-service';

const PACKAGE_TYPE = 'application/vnd.android.package-archive';
const PACKAGE_NAME = 'SableUzo-latest.apk';
/** From this version of Android on everybody may write to the folder for downloads. */
const WRITES_FREELY = 33;
const REPORT_EVERY_MS = 500;

/** The download outlives the page that began it, and so does what is known of it. */
export const packageDownload = createStore<{ percent: number | null }>(() => ({ percent: null }));
const show = (percent: number | null) => packageDownload.setState({ percent });

const megabytes = (bytes: number): string => (bytes / 1024 / 1024).toFixed(2);

async function fetchAndInstall(address: string, downloads: NativeDownloads): Promise<void> {
  const { percent: running } = packageDownload.getState();
  if (running !== null) return showGlobalToast(`正在下载中 ${running}%`, 'info');
  const notice = jpushService.generateMessageID();
  const tell = (title: string, text: string, extras = {}) =>
    jpushService.addLocalNotification(notice, title, text, extras);
  const endNotice = (afterMs: number) =>
    setTimeout(() => jpushService.removeLocalNotification(notice), afterMs);

  show(0);
  try {
    if (downloads.apiLevel < WRITES_FREELY && !(await downloads.requestWritePermission())) {
      showGlobalToast('存储权限被拒绝', 'error');
      return show(null);
    }
    const path = `${downloads.folder}/${PACKAGE_NAME}`;
    tell('正在下载更新', '准备下载中...');
    await downloads.fetch({
      address,
      path,
      reportEveryMs: REPORT_EVERY_MS,
      onProgress(received, total) {
        // A server need not say how long the file is.
        const progress = total > 0 ? Math.floor((received / total) * 100) : 0;
        show(progress);
        const sizes = `${megabytes(received)}MB/${megabytes(total)}MB`;
        tell('正在下载更新', `下载进度: ${progress}% (${sizes})`, { progress });
      },
    });
    tell('下载完成', '正在准备安装...');
    // The system installs it only over an application that was signed with the same key.
    await downloads.open(path, PACKAGE_TYPE);
    endNotice(2000);
  } catch (error) {
    const { message = '' } = error as Partial<Error>;
    showGlobalToast(`下载失败: ${message}`, 'error');
    tell('下载失败', message || '未知错误');
    endNotice(3000);
  }
  show(null);
}

/** Brings the newest version: Android fetches its package, iOS opens the store. */
export function updateApp(newest: string | undefined): void {
  const { downloads, openAddress } = nativeServices();
  if (Platform.OS === 'ios') return void openAddress?.(appStoreAddress());
  if (Platform.OS !== 'android')
    return showGlobalToast('当前平台暂不支持自动跳转，请前往官网下载安装', 'info');
  if (!newest) return showGlobalToast('暂无版本信息', 'info');
  if (newest === getEnvVar('MOBILE_APP_VERSION')) return showGlobalToast('当前已是最新版本', 'info');
  const address = getEnvVar('ANDROID_APP_DOWNLOAD_URL');
  if (!address) return showGlobalToast('未配置安卓下载地址', 'error');
  showGlobalToast('已开始下载', 'info');
  if (downloads) void fetchAndInstall(address, downloads);
}
