type StorageErrorCode =
  | 'STORAGE_QUOTA_EXCEEDED'
  | 'STORAGE_ACCESS_DENIED'
  | 'STORAGE_UNAVAILABLE'
  | 'ENCRYPTION_FAILED'
  | 'DECRYPTION_FAILED'
  | 'STORAGE_CORRUPTED';

/** The error of every failed storage operation. */
export class StorageErrorImpl extends Error {
  override readonly name = 'StorageError';

  constructor(
    message: string,
    readonly code: StorageErrorCode,
    readonly key?: string,
    readonly originalError?: unknown,
  ) {
    super(message);
  }
}

export const createStorageError = (
  message: string,
  code: StorageErrorCode,
  key?: string,
  originalError?: unknown,
): StorageErrorImpl => new StorageErrorImpl(message, code, key, originalError);

const isStorageError = (value: unknown): value is StorageErrorImpl => value instanceof StorageErrorImpl;

/** Names and legacy codes of the errors that browser stores throw. */
const STORE_FAILURES = [
  {
    name: 'QuotaExceededError',
    number: 22,
    message: 'Storage quota exceeded',
    code: 'STORAGE_QUOTA_EXCEEDED',
  },
  { name: 'SecurityError', number: 18, message: 'Storage access denied', code: 'STORAGE_ACCESS_DENIED' },
  { name: 'InvalidAccessError', number: 15, message: 'Storage unavailable', code: 'STORAGE_UNAVAILABLE' },
] as const;

export function handleStorageError(failure: unknown, key?: string): StorageErrorImpl {
  if (isStorageError(failure)) return failure;
  const { name, code, message } = (failure ?? {}) as { name?: unknown; code?: unknown; message?: unknown };
  const known = STORE_FAILURES.find((entry) => entry.name === name || entry.number === code);
  if (known) return createStorageError(known.message, known.code, key, failure);
  const text = typeof message === 'string' ? message : '';
  if (text.includes('encrypt') || text.includes('cipher')) {
    const which = text.includes('encrypt') ? 'ENCRYPTION_FAILED' : 'DECRYPTION_FAILED';
    return createStorageError('Encryption/decryption failed', which, key, failure);
  }
  return createStorageError(text || 'Unknown storage error', 'STORAGE_CORRUPTED', key, failure);
}

export const isQuotaExceeded = (failure: unknown): boolean =>
  handleStorageError(failure).code === 'STORAGE_QUOTA_EXCEEDED';

/** Logs the key and the error, never the stored value. */
export function logStorageError(error: StorageErrorImpl, context?: string): void {
  console.error(`${context ? `[${context}] ` : ''}Storage Error [${error.code}]:`, {
    message: error.message,
    key: error.key,
    originalError: error.originalError,
  });
}
