/** The bridge of an embedded surface to the page that embeds it; the host process has no part in it. */
import { contextBridge, ipcRenderer } from 'electron';
import { createGuestMessages } from './guest-messages';

const messages = createGuestMessages();
ipcRenderer.on('from-host', (_event, message: unknown) => messages.processMessage(message));

contextBridge.exposeInMainWorld('hostBridge', {
  sendToHost: (channel: string, data: unknown) => ipcRenderer.sendToHost(channel, data),
  onHostMessage: messages.onHostMessage,
});
