import { Platform } from '@/platform/platform';
import { LazyStorageAdapter } from './lazy-adapter';
import { StorageKeyManagerImpl } from './keys';
import { StorageManagerImpl } from './manager';
import type { StorageAdapter } from './storage-adapter';
import { createDefaultStorageConfig, type StorageConfig } from './storage-config';
import { WebStorageAdapter } from './web-adapter';

/** Whether the page runs with host integration; Electron then sets `process.type`. */
const reachesHostModules = (): boolean =>
  (globalThis as { process?: { type?: string } }).process?.type === 'renderer';

function getCurrentPlatform(): 'web' | 'mobile' | 'desktop' {
  if (Platform.OS === 'ios' || Platform.OS === 'android') return 'mobile';
  if (Platform.OS === 'web') return 'web';
  if (typeof window === 'undefined') return 'mobile';
  return reachesHostModules() ? 'desktop' : 'web';
}

function createStorageAdapter(platform: string): StorageAdapter {
  if (platform === 'mobile')
    return new LazyStorageAdapter(
      async () => new (await import('./phone-adapter')).MobileStorageAdapter(),
      ['memory', 'local'],
    );
  if (platform === 'desktop')
    return new LazyStorageAdapter(
      async () => new (await import('./desktop-adapter')).DesktopStorageAdapter(),
      ['memory', 'local', 'secure', 'session'],
    );
  if (platform !== 'web') console.warn(`Unknown platform: ${platform}, using web adapter`);
  return new WebStorageAdapter();
}

const createStorageManager = (
  platform: string = Platform.OS,
  config?: Partial<StorageConfig>,
): StorageManagerImpl =>
  new StorageManagerImpl(createStorageAdapter(platform), new StorageKeyManagerImpl(), config);

let manager: StorageManagerImpl | undefined;

/** Returns the client's shared manager. The first call determines the platform. */
export function getGlobalStorageManager(): StorageManagerImpl {
  const platform = getCurrentPlatform();
  manager ??= createStorageManager(platform, createDefaultStorageConfig(platform));
  return manager;
}
