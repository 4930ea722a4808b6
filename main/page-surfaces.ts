import { app, type WebContents } from 'electron';
import { attachContextMenu } from './context-menu';
import { tellFailedLoads } from './failed-page';
import { isWebAddress, openOutside, openOutsideAfterPress, watchPresses } from './outside-address';
import { guestBridge, isClientPage, MAIN_PARTITION } from './window';

/**
 * Embedded pages are strangers: they come from the web, never live among the client's own data, have no way to the
 * host, and no preload but the bridge to the page that embeds them.
 */
function guardEmbeddedSurfaces(contents: WebContents): void {
  contents.on('will-attach-webview', (event, preferences, { src = '', partition }) => {
    const isStranger = isWebAddress(src) && ![partition, preferences.partition].includes(MAIN_PARTITION);
    if (!isStranger) {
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

/** Rules for every page surface that the host creates. */
export function watchPageSurfaces(): void {
  app.on('web-contents-created', (_event, contents) => {
    const kind = contents.getType();
    if (kind === 'window' || kind === 'webview') attachContextMenu(contents);
    if (kind === 'webview') tellFailedLoads(contents);
    watchPresses(contents);
    guardEmbeddedSurfaces(contents);
    contents.setWindowOpenHandler(({ url }) => {
      if (isClientPage(contents, contents.mainFrame)) openOutside(url);
      else openOutsideAfterPress(contents, url);
      return { action: 'deny' };
    });
  });
}
