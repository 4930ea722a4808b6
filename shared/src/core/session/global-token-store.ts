import type { StorageManagerImpl } from '../storage/manager';
import { getGlobalStorageManager } from '../storage/storage-factory';
import { AuthTokenStorageImpl } from './token-store';

const createAuthTokenStorage = (storage: StorageManagerImpl): AuthTokenStorageImpl =>
  new AuthTokenStorageImpl(storage);

let tokens: AuthTokenStorageImpl | undefined;

/** Returns the client's shared token store. */
export function getGlobalAuthTokenStorage(): AuthTokenStorageImpl {
  tokens ??= createAuthTokenStorage(getGlobalStorageManager());
  return tokens;
}
