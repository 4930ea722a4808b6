/** Embedded browsers keep processes alive that would lock the files an installer replaces. */
export function cleanupGuestWebviews(): void {
  for (const surface of document.querySelectorAll('webview')) surface.remove();
}
export const cleanupForUpdateInstall = cleanupGuestWebviews;
