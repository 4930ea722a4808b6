import type { PlatformContext } from './platform-context';

const intent = (address: string, app: string): string =>
  `intent://${address}#Intent;scheme=https;package=${app};end`;

/** Addresses that open the page in another browser, the most likely first. */
export function buildExternalOpenCandidates(
  pageUrl: string,
  { isAndroid, isIos }: Pick<PlatformContext, 'isAndroid' | 'isIos'>,
): string[] {
  const short = pageUrl.replace(/^https?:\/\//i, '');
  const encoded = encodeURIComponent(pageUrl);
  const qqBrowser = `mttbrowser://url=${encoded}`;
  if (isAndroid) return [intent(short, 'com.android.chrome'), intent(short, 'com.tencent.mtt'), qqBrowser];
  return isIos ? [`googlechrome://${short}`, qqBrowser, `x-web-search://?${encoded}`] : [];
}

const OPEN_TIMEOUT_MS = 1000;

/** Opens an address of another app. There is no direct result, but the page is hidden when the app opens. */
export const openAppAddress = (address: string): Promise<boolean> =>
  new Promise((resolve) => {
    const finish = (isOpened: boolean) => {
      clearTimeout(timer);
      document.removeEventListener('visibilitychange', onVisibilityChange);
      resolve(isOpened);
    };
    const onVisibilityChange = () => {
      if (document.hidden) finish(true);
    };
    const timer = setTimeout(() => finish(false), OPEN_TIMEOUT_MS);
    document.addEventListener('visibilitychange', onVisibilityChange);
    try {
      window.location.assign(address);
    } catch {
      finish(false);
    }
  });

/**
 * Opens the page in another browser, since WeChat's own cannot download apps. Tries the browsers one by one and returns
 * false if none has opened it.
 */
export async function reopenOutsideWechat(pageUrl: string, platform: PlatformContext): Promise<boolean> {
  for (const candidate of buildExternalOpenCandidates(pageUrl, platform)) {
    if (await openAppAddress(candidate)) return true;
  }
  return false;
}
