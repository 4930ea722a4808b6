import { showGlobalToast } from '@/design/theme';
import { MISSING_CODE } from '@/platform/lazy-part';
import { isMissingCode } from '@/platform/load-code';

/**
 * Shows a toast when code needed by a user action cannot be fetched, because the device is offline or a new
 * release has replaced the files. Screens and panels show this themselves.
 */
export function reportMissingCode(): void {
  window.addEventListener('unhandledrejection', ({ reason }) => {
    // Failed background requests are not reported.
    if (isMissingCode(reason) && navigator.userActivation.isActive) showGlobalToast(MISSING_CODE, 'error');
  });
}

/**
 * Reloads a page that was left open during a release, since screens not opened yet can no longer be loaded.
 */
export async function reloadAfterRelease(failure: unknown): Promise<void> {
  if (!isMissingCode(failure)) return;
  const page = await (await fetch(window.location.pathname, { cache: 'no-store' })).text();
  const entry = import.meta.url.split('/').pop() ?? '';
  if (page.includes('id="deployment"') && !page.includes(entry)) window.location.reload();
}
