import { showGlobalToast } from '@/design/theme';

/**
 * Screens and panels tell by themselves that their code could not be fetched. A press whose code is missing would do
 * nothing: without a connection, or in a page that was left open while a newer client took the place of its files.
 */
export function tellOfMissingCode(): void {
  window.addEventListener('unhandledrejection', ({ reason }) => {
    const isMissing = reason instanceof TypeError && reason.message.includes('dynamically imported module');
    // What the page fetches by itself is nobody's concern.
    if (isMissing && navigator.userActivation.isActive)
      showGlobalToast('没有加载成功，请检查网络，或刷新页面后再试', 'error');
  });
}
