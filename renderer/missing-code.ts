import { showGlobalToast } from '@/design/theme';
import { isMissingCode, MISSING_CODE } from '@/platform/lazy-part';

/**
 * Screens and panels tell by themselves that their code could not be fetched. A press whose code is missing would do
 * nothing: without a connection, or in a page that was left open while a newer client took the place of its files.
 */
export function tellOfMissingCode(): void {
  window.addEventListener('unhandledrejection', ({ reason }) => {
    // What the page fetches by itself is nobody's concern.
    if (isMissingCode(reason) && navigator.userActivation.isActive) showGlobalToast(MISSING_CODE, 'error');
  });
}

/** After a new release a page that was left open lacks the screens it has not shown yet: they come with the new page. */
export async function reloadAfterRelease(failure: unknown): Promise<void> {
  if (!isMissingCode(failure)) return;
  const page = await (await fetch(window.location.pathname, { cache: 'no-store' })).text();
  const entry = import.meta.url.split('/').pop() ?? '';
  if (page.includes('id="deployment"') && !page.includes(entry)) window.location.reload();
}
