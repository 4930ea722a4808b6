import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import { setNativeServices } from '@/platform/native-services';
import type { NativeDownloads } from '@/platform/phone-services';
import { Platform } from '@/platform/platform';
import { Toast } from '@/platform/toast';
import { packageDownload, updateApp } from './update-app';

vi.hoisted(() => {
  document.head.innerHTML =
    '<script type="application/json" id="deployment">{"ANDROID_APP_DOWNLOAD_URL":"https://own.cn/app.apk"}</script>';
});

const showToast = vi.spyOn(Toast, 'show');
const texts = () => showToast.mock.calls.map(([toast]) => toast.text1);
beforeEach(() => {
  showToast.mockClear();
  Platform.OS = 'android';
});
afterEach(() => {
  setNativeServices({});
  Platform.OS = 'web';
});

function phone({ apiLevel = 33, mayWrite = true, fetched = Promise.resolve() } = {}) {
  const fetch = vi.fn<NativeDownloads['fetch']>(({ onProgress }) => {
    onProgress(5, 0);
    onProgress(1, 3);
    return fetched;
  });
  const open = vi.fn<NativeDownloads['open']>(() => Promise.resolve());
  const downloads = {
    apiLevel,
    folder: '/sdcard/Download',
    requestWritePermission: async () => mayWrite,
    fetch,
    open,
  };
  setNativeServices({ downloads });
  return { fetch, open };
}
const percent = () => packageDownload.getState().percent;

it('downloads the package only once despite repeated requests, then opens it', async () => {
  let end!: () => void;
  const { fetch, open } = phone({ fetched: new Promise<void>((resolve) => (end = resolve)) });
  updateApp('9.0');
  await vi.waitFor(() => expect(percent()).toBe(33));
  updateApp('9.0');
  expect(texts()).toEqual(['已开始下载', '已开始下载', '正在下载中 33%']);
  expect(fetch).toHaveBeenCalledOnce();
  end();
  await vi.waitFor(() => expect(percent()).toBeNull());
  expect(open).toHaveBeenCalledWith(
    '/sdcard/Download/SableUzo-latest.apk',
    'application/vnd.android.package-archive',
  );
});

it('can be retried after a failure, and downloads nothing without write permission', async () => {
  const { open } = phone({ fetched: Promise.reject<void>(new Error('空间不足')) });
  updateApp('9.0');
  await vi.waitFor(() => expect(texts()).toContain('下载失败: 空间不足'));
  expect([percent(), open.mock.calls.length]).toEqual([null, 0]);

  const old = phone({ apiLevel: 32, mayWrite: false });
  updateApp('9.0');
  await vi.waitFor(() => expect(texts()).toContain('存储权限被拒绝'));
  expect([percent(), old.fetch.mock.calls.length]).toEqual([null, 0]);
});
