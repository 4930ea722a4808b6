export { getGlobalStorageManager } from './storage-factory';
export { type StorageOptions } from './storage-item';
export { useStorage } from './use-storage';
