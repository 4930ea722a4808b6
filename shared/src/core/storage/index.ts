export { StorageKeyManagerImpl } from './keys';
export {
  StorageManagerImpl,
  type StorageBatchOperation,
  type StorageChangeEvent,
  type StorageStats,
} from './manager';
export type { StorageAdapter } from './storage-adapter';
export { createDefaultStorageConfig, type StorageConfig } from './storage-config';
export {
  createStorageError,
  handleStorageError,
  isStorageError,
  logStorageError,
  StorageErrorImpl,
  type StorageErrorCode,
} from './storage-error';
export {
  createStorageAdapter,
  createStorageManager,
  getCurrentPlatform,
  getGlobalStorageManager,
} from './storage-factory';
export {
  deserializeStorageItem,
  serializeStorageItem,
  validateStorageOptions,
  type StorageItem,
  type StorageOptions,
} from './storage-item';
export { SimpleCompression, SimpleCrypto } from './transforms';
export { useStorage, useStorageState, type UseStorageOptions } from './use-storage';
