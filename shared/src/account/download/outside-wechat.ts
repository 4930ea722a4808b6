import type { PlatformContext } from './platform-context';

const intent = (address: string, app: string): string =>
  `intent://${address}#Intent;scheme=https;package=${app};end`;

/** Addresses that ask the phone to open the page in another browser, the likeliest first. */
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

const ANSWER_MS = 1000;

/**
 * Hands an address of another app to the system. Nobody tells the page whether there is such an app, but it goes out
 * of sight when one opens.
 */
export const openAppAddress = (address: string): Promise<boolean> =>
  new Promise((resolve) => {
    const settle = (isOpened: boolean) => {
      clearTimeout(timer);
      document.removeEventListener('visibilitychange', look);
      resolve(isOpened);
    };
    const look = () => {
      if (document.hidden) settle(true);
    };
    const timer = setTimeout(() => settle(false), ANSWER_MS);
    document.addEventListener('visibilitychange', look);
    try {
      window.location.assign(address);
    } catch {
      settle(false);
    }
  });

/** Tries one browser after the other; false when none has taken the page over. */
export async function reopenOutsideWechat(pageUrl: string, platform: PlatformContext): Promise<boolean> {
  for (const candidate of buildExternalOpenCandidates(pageUrl, platform)) {
    // One at a time: the next browser is asked only if this one did not answer.
    if (await openAppAddress(candidate)) return true;
  }
  return false;
}
