import { app, type WebContents } from 'electron';
import { attachContextMenu } from './context-menu';
import { openOutside } from './outside-address';
import { guestBridge } from './window';

/** Embedded pages are strangers: no way to the host, and no preload but the bridge to the page that embeds them. */
function guardEmbeddedSurfaces(contents: WebContents): void {
  contents.on('will-attach-webview', (_event, preferences) => {
    if (preferences.preload !== guestBridge()) delete preferences.preload;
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
    guardEmbeddedSurfaces(contents);
    contents.setWindowOpenHandler(({ url }) => {
      openOutside(url);
      return { action: 'deny' };
    });
  });
}
