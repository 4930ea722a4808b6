import type { StorageManagerImpl } from '../storage/manager';
import { getGlobalStorageManager } from '../storage/storage-factory';
import { AuthTokenStorageImpl } from './token-store';

export const createAuthTokenStorage = (storage: StorageManagerImpl): AuthTokenStorageImpl =>
  new AuthTokenStorageImpl(storage);

let tokens: AuthTokenStorageImpl | undefined;

/** The token store that the whole client shares. */
export function getGlobalAuthTokenStorage(): AuthTokenStorageImpl {
  tokens ??= createAuthTokenStorage(getGlobalStorageManager());
  return tokens;
}
