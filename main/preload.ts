/** Preload script of the client page: gives access to the listed channels of the host only. */
import { contextBridge, ipcRenderer } from 'electron';
import { PUSH_CHANNELS, REQUEST_CHANNELS, type HostBridge } from '@/platform/host-contract';

type Callback = (event: unknown, payload: unknown) => void;

const callbacks = new Map<string, Callback[]>();
/** The last push on each channel that arrived before the page registered a callback. */
const pending = new Map<string, unknown>();

for (const channel of PUSH_CHANNELS) {
  ipcRenderer.on(channel, (_event, payload: unknown) => {
    const listening = callbacks.get(channel);
    if (!listening) pending.set(channel, payload);
    for (const callback of listening ?? []) callback({}, payload);
  });
}

const isRequest = (channel: string) => (REQUEST_CHANNELS as readonly string[]).includes(channel);
const isPush = (channel: string) => (PUSH_CHANNELS as readonly string[]).includes(channel);

const bridge = {
  invoke: (channel: string, ...args: unknown[]) =>
    isRequest(channel)
      ? ipcRenderer.invoke(channel, ...args)
      : Promise.reject(new Error(`The host has no channel "${channel}".`)),
  send(channel: string, ...args: unknown[]) {
    if (isRequest(channel)) ipcRenderer.send(channel, ...args);
  },
  on(channel: string, callback: Callback) {
    if (!isPush(channel)) return;
    callbacks.set(channel, [...(callbacks.get(channel) ?? []), callback]);
    if (pending.has(channel)) callback({}, pending.get(channel));
    pending.delete(channel);
  },
  removeAllListeners(channel: string) {
    if (isPush(channel)) callbacks.set(channel, []);
  },
  isDevelopment: process.argv.includes('--vostrel-dev'),
} satisfies Record<keyof HostBridge, unknown>;

contextBridge.exposeInMainWorld('hostBridge', bridge);
