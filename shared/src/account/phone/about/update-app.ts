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
/** From this API level on, Android needs no permission to write to the download folder. */
const API_LEVEL_WITHOUT_PERMISSION = 33;
const REPORT_EVERY_MS = 500;

/** A global store, because the download continues after its page is closed. */
export const packageDownload = createStore<{ percent: number | null }>(() => ({ percent: null }));
const setPercent = (percent: number | null) => packageDownload.setState({ percent });

const megabytes = (bytes: number): string => (bytes / 1024 / 1024).toFixed(2);

async function fetchAndInstall(address: string, downloads: NativeDownloads): Promise<void> {
  const { percent: currentPercent } = packageDownload.getState();
  if (currentPercent !== null) return showGlobalToast(`正在下载中 ${currentPercent}%`, 'info');
  const noticeId = jpushService.generateMessageID();
  const notify = (title: string, text: string, extras = {}) =>
    jpushService.addLocalNotification(noticeId, title, text, extras);
  const removeNotice = (afterMs: number) =>
    setTimeout(() => jpushService.removeLocalNotification(noticeId), afterMs);

  setPercent(0);
  try {
    if (downloads.apiLevel < API_LEVEL_WITHOUT_PERMISSION && !(await downloads.requestWritePermission())) {
      showGlobalToast('存储权限被拒绝', 'error');
      return setPercent(null);
    }
    const path = `${downloads.folder}/${PACKAGE_NAME}`;
    notify('正在下载更新', '准备下载中...');
    await downloads.fetch({
      address,
      path,
      reportEveryMs: REPORT_EVERY_MS,
      onProgress(received, total) {
        // Servers may not send the file's length.
        const progress = total > 0 ? Math.floor((received / total) * 100) : 0;
        setPercent(progress);
        const sizes = `${megabytes(received)}MB/${megabytes(total)}MB`;
        notify('正在下载更新', `下载进度: ${progress}% (${sizes})`, { progress });
      },
    });
    notify('下载完成', '正在准备安装...');
    // The system installs it only if it has the same signing key as the installed app.
    await downloads.open(path, PACKAGE_TYPE);
    removeNotice(2000);
  } catch (error) {
    const { message = '' } = error as Partial<Error>;
    showGlobalToast(`下载失败: ${message}`, 'error');
    notify('下载失败', message || '未知错误');
    removeNotice(3000);
  }
  setPercent(null);
}

/** Installs the newest version: Android downloads its package, iOS opens the App Store. */
export function updateApp(newestVersion: string | undefined): void {
  const { downloads, openAddress } = nativeServices();
  if (Platform.OS === 'ios') return void openAddress?.(appStoreAddress());
  if (Platform.OS !== 'android')
    return showGlobalToast('当前平台暂不支持自动跳转，请前往官网下载安装', 'info');
  if (!newestVersion) return showGlobalToast('暂无版本信息', 'info');
  if (newestVersion === getEnvVar('MOBILE_APP_VERSION')) return showGlobalToast('当前已是最新版本', 'info');
  const address = getEnvVar('ANDROID_APP_DOWNLOAD_URL');
  if (!address) return showGlobalToast('未配置安卓下载地址', 'error');
  showGlobalToast('已开始下载', 'info');
  if (downloads) void fetchAndInstall(address, downloads);
}
