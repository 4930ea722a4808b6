/**
 * Preload script of embedded pages: lets them exchange messages with the embedding page, without involving
 * the host process.
 */
import { contextBridge, ipcRenderer } from 'electron';
import { createGuestMessages } from './guest-messages';

const messages = createGuestMessages();
ipcRenderer.on('from-host', (_event, message: unknown) => messages.processMessage(message));

contextBridge.exposeInMainWorld('hostBridge', {
  sendToHost: (channel: string, data: unknown) => ipcRenderer.sendToHost(channel, data),
  onHostMessage: messages.onHostMessage,
});
