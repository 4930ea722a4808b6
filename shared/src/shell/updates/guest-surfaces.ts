/** Removes embedded browsers, whose processes would lock the files that an installer replaces. */
function cleanupGuestWebviews(): void {
  for (const surface of document.querySelectorAll('webview')) surface.remove();
}
export const cleanupForUpdateInstall = cleanupGuestWebviews;
