import { useCallback, useEffect, useRef, useState } from 'react';
import { getGlobalStorageManager } from './storage-factory';
import type { StorageOptions } from './storage-item';

interface UseStorageOptions<Value> extends StorageOptions {
  defaultValue?: Value | null;
  /** Reads the value on mount. */
  immediate?: boolean;
  /** Updates when other code changes the value. */
  watch?: boolean;
}

/** Binds a stored value to a component. A read that is older than the last change is ignored. */
export function useStorage<Value>(key: string, options: UseStorageOptions<Value> = {}) {
  const { defaultValue = null, immediate = true, watch = true, ...storageOptions } = options;
  const [value, setCurrent] = useState<Value | null>(defaultValue);
  const [loading, setLoading] = useState(immediate);
  const [error, setError] = useState<Error | null>(null);
  const changes = useRef(0);
  const latest = useRef({ defaultValue, storageOptions });
  useEffect(() => {
    latest.current = { defaultValue, storageOptions };
  });

  const update = useCallback((next: Value | null) => {
    changes.current++;
    setCurrent(next);
  }, []);

  const reportError = useCallback(
    (operation: string, failure: unknown) => {
      console.error(`Failed to ${operation} storage value for key ${key}:`, failure);
      setError(failure as Error);
    },
    [key],
  );

  const refresh = useCallback(async () => {
    const run = ++changes.current;
    setLoading(true);
    setError(null);
    try {
      const stored = await getGlobalStorageManager().get<Value>(key, latest.current.storageOptions);
      if (run === changes.current) setCurrent(stored);
    } catch (failure) {
      reportError('get', failure);
    } finally {
      setLoading(false);
    }
  }, [key, reportError]);

  const setValue = useCallback(
    async (next: Value, extraOptions?: StorageOptions) => {
      setError(null);
      try {
        await getGlobalStorageManager().set(key, next, { ...latest.current.storageOptions, ...extraOptions });
        update(next);
      } catch (failure) {
        reportError('set', failure);
        throw failure;
      }
    },
    [key, update, reportError],
  );

  const removeValue = useCallback(async () => {
    setError(null);
    try {
      await getGlobalStorageManager().remove(key, latest.current.storageOptions);
      update(latest.current.defaultValue);
    } catch (failure) {
      reportError('remove', failure);
      throw failure;
    }
  }, [key, update, reportError]);

  useEffect(() => {
    if (immediate) void refresh();
  }, [immediate, refresh]);

  useEffect(() => {
    if (!watch) return undefined;
    return getGlobalStorageManager().onChange((event) => {
      if (event.key === key) update(event.newValue as Value | null);
    });
  }, [watch, key, update]);

  return { value, setValue, removeValue, loading, error, refresh };
}

export const useStorageState = useStorage;
