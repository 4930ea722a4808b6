import type { HostBridge } from './host-contract';

/** The host's bridge, where this page has one that can ask and listen; a plain browser has none. */
export function getHostBridge(): HostBridge | undefined {
  const bridge = typeof window === 'undefined' ? undefined : window.hostBridge;
  const operations = [bridge?.invoke, bridge?.on, bridge?.removeAllListeners];
  return operations.every((operation) => typeof operation === 'function') ? bridge : undefined;
}
