import { loadCode } from './load-code';

/** Calls `create` on the first use and caches the result. After a failure, the next call tries again. */
export function onFirstUse<Value>(create: () => Promise<Value>): () => Promise<Value> {
  let value: Promise<Value> | undefined;
  return () =>
    (value ??= loadCode(create).catch((error: unknown) => {
      value = undefined;
      throw error;
    }));
}
