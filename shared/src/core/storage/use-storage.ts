import { useCallback, useEffect, useRef, useState } from 'react';
import { getGlobalStorageManager } from './storage-factory';
import type { StorageOptions } from './storage-item';

export interface UseStorageOptions<Value> extends StorageOptions {
  defaultValue?: Value | null;
  /** Read when the screen first shows. */
  immediate?: boolean;
  /** Follow changes made elsewhere. */
  watch?: boolean;
}

/** Binds one stored value to a screen. A read that a change has overtaken is dropped. */
export function useStorage<Value>(key: string, options: UseStorageOptions<Value> = {}) {
  const { defaultValue = null, immediate = true, watch = true, ...storageOptions } = options;
  const [value, setShown] = useState<Value | null>(defaultValue);
  const [loading, setLoading] = useState(immediate);
  const [error, setError] = useState<Error | null>(null);
  const changes = useRef(0);
  const latest = useRef({ defaultValue, storageOptions });
  useEffect(() => {
    latest.current = { defaultValue, storageOptions };
  });

  const show = useCallback((next: Value | null) => {
    changes.current++;
    setShown(next);
  }, []);

  const failed = useCallback(
    (what: string, failure: unknown) => {
      console.error(`Failed to ${what} storage value for key ${key}:`, failure);
      setError(failure as Error);
    },
    [key],
  );

  const refresh = useCallback(async () => {
    const mine = ++changes.current;
    setLoading(true);
    setError(null);
    try {
      const stored = await getGlobalStorageManager().get<Value>(key, latest.current.storageOptions);
      if (mine === changes.current) setShown(stored);
    } catch (failure) {
      failed('get', failure);
    } finally {
      setLoading(false);
    }
  }, [key, failed]);

  const setValue = useCallback(
    async (next: Value, further?: StorageOptions) => {
      setError(null);
      try {
        await getGlobalStorageManager().set(key, next, { ...latest.current.storageOptions, ...further });
        show(next);
      } catch (failure) {
        failed('set', failure);
        throw failure;
      }
    },
    [key, show, failed],
  );

  const removeValue = useCallback(async () => {
    setError(null);
    try {
      await getGlobalStorageManager().remove(key, latest.current.storageOptions);
      show(latest.current.defaultValue);
    } catch (failure) {
      failed('remove', failure);
      throw failure;
    }
  }, [key, show, failed]);

  useEffect(() => {
    if (immediate) void refresh();
  }, [immediate, refresh]);

  useEffect(() => {
    if (!watch) return undefined;
    return getGlobalStorageManager().onChange((event) => {
      if (event.key === key) show(event.newValue as Value | null);
    });
  }, [watch, key, show]);

  return { value, setValue, removeValue, loading, error, refresh };
}

export const useStorageState = useStorage;
