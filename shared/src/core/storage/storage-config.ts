import type { StorageOptions, StorageType } from './storage-item';

export interface StorageConfig {
  defaultType: StorageType;
  defaultNamespace: string;
  enableEncryption: boolean;
  enableCompression: boolean;
  /** The longest stored text that a write accepts, in characters. */
  maxSize: number;
  cleanupInterval: number;
  debug: boolean;
}

const MIB = 1024 * 1024;
export const DEFAULT_STORAGE_CONFIG: Readonly<StorageConfig> = {
  defaultType: 'local',
  defaultNamespace: 'app',
  enableEncryption: false,
  enableCompression: false,
  maxSize: 10 * MIB,
  cleanupInterval: 24 * 60 * 60 * 1000,
  debug: false,
};

/** The Electron client counts as "web"; "desktop" is a client whose page can access host modules. */
const PLATFORM_CONFIGS: Record<string, Partial<StorageConfig>> = {
  web: { maxSize: 5 * MIB },
  mobile: { maxSize: 50 * MIB },
  desktop: { maxSize: 100 * MIB, enableEncryption: true, enableCompression: true },
};
export const createDefaultStorageConfig = (platform: string): StorageConfig => ({
  ...DEFAULT_STORAGE_CONFIG,
  ...(Object.hasOwn(PLATFORM_CONFIGS, platform) ? PLATFORM_CONFIGS[platform] : {}),
});

/** Options with the configuration's defaults filled in. */
export type EffectiveOptions = StorageOptions & { type: StorageType; encrypt: boolean; compress: boolean };
export const effectiveOptions = (config: StorageConfig, options: StorageOptions): EffectiveOptions => ({
  ...options,
  type: options.type ?? config.defaultType,
  encrypt: options.encrypt ?? config.enableEncryption,
  compress: options.compress ?? config.enableCompression,
});
