import { app, type WebContents } from 'electron';
import { attachContextMenu } from './context-menu';
import { showLoadErrors } from './failed-page';
import { isWebAddress, openExternally, openExternallyAfterInput, trackInput } from './external-address';
import { guestBridge, isClientPage, MAIN_PARTITION } from './window';

/**
 * Restricts embedded pages: they come from the web, cannot use the client's partition or the host, and get no
 * preload script except the bridge to the embedding page.
 */
function guardEmbeddedSurfaces(contents: WebContents): void {
  contents.on('will-attach-webview', (event, preferences, { src = '', partition }) => {
    const isAllowed = isWebAddress(src) && ![partition, preferences.partition].includes(MAIN_PARTITION);
    if (!isAllowed) {
      event.preventDefault();
      return;
    }
    if (preferences.preload !== guestBridge()) delete preferences.preload;
    delete preferences.session;
    delete preferences.enableBlinkFeatures;
    preferences.experimentalFeatures = false;
    preferences.nodeIntegration = false;
    preferences.nodeIntegrationInSubFrames = false;
    preferences.nodeIntegrationInWorker = false;
    preferences.contextIsolation = true;
    preferences.sandbox = true;
    preferences.webSecurity = true;
    preferences.allowRunningInsecureContent = false;
  });
}

/** Applies the rules for all pages that the host creates. */
export function watchPageSurfaces(): void {
  app.on('web-contents-created', (_event, contents) => {
    const kind = contents.getType();
    if (kind === 'window' || kind === 'webview') attachContextMenu(contents);
    if (kind === 'webview') showLoadErrors(contents);
    trackInput(contents);
    guardEmbeddedSurfaces(contents);
    contents.setWindowOpenHandler(({ url }) => {
      if (isClientPage(contents, contents.mainFrame)) openExternally(url);
      else openExternallyAfterInput(contents, url);
      return { action: 'deny' };
    });
  });
}
