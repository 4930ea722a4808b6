import type { HostBridge } from './host-contract';

/** Returns the bridge to the host process; undefined in a browser and in embedded pages. */
export function getHostBridge(): HostBridge | undefined {
  const bridge = typeof window === 'undefined' ? undefined : window.hostBridge;
  const methods = [bridge?.invoke, bridge?.on, bridge?.removeAllListeners];
  return methods.every((method) => typeof method === 'function') ? bridge : undefined;
}
