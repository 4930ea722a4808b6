import { useMemo } from 'react';
import { createStore, useStore, type StoreApi } from 'zustand';
import { useOptionalStore } from '@/platform/use-optional-store';
import { useOptionalAuthStore } from './AuthProvider';

interface DraftState<Value> {
  /** Whether the stored drafts have been read; always false for guests, who have none. */
  isLoaded: boolean;
  drafts: Readonly<Record<string, Value>>;
}

async function persist<Value>(
  { getState, setState, subscribe }: StoreApi<DraftState<Value>>,
  prefix: string,
  toStored: (value: Value) => Value | null,
  change: (name: string, value: Value | undefined) => void,
): Promise<void> {
  try {
    const { persistDrafts } = await import('../storage/persist-drafts');
    persistDrafts<Value>({
      prefix,
      // Text typed since the start is newer.
      restore: (found) => setState(({ drafts }) => ({ isLoaded: true, drafts: { ...found, ...drafts } })),
      read: () =>
        Object.fromEntries(
          Object.entries(getState().drafts).flatMap(([name, value]) => {
            const stored = toStored(value);
            return stored === null ? [] : [[name, stored] as const];
          }),
        ),
      subscribe,
      onRemoteChange: change,
    });
  } catch {
    setState({ isLoaded: true });
  }
}

/**
 * Defines a hook for all drafts of a kind, for a form that names them itself. Most forms need only `defineDraft`.
 *
 * @param kind the name in the storage key
 * @param toStored returns the part to store on the device, without secrets; null while the form is empty
 */
export function defineDrafts<Value>(kind: string, toStored: (value: Value) => Value | null) {
  // By user, since colleagues can see the same chats.
  const storesByUser = new Map<string | undefined, ReturnType<typeof createUserStore>>();
  function createUserStore(userId: string | undefined) {
    const store = createStore<DraftState<Value>>(() => ({ isLoaded: false, drafts: {} }));
    const change = (name: string, value: Value | undefined) =>
      store.setState(({ drafts: { [name]: _, ...others } }) => ({
        drafts: value === undefined ? others : { ...others, [name]: value },
      }));
    if (userId) void persist(store, `${kind}_${userId}_`, toStored, change);
    return { store, change };
  }
  return () => {
    const userId = useOptionalStore(useOptionalAuthStore(), ({ authData }) => authData?.userId, undefined);
    let userStore = storesByUser.get(userId);
    if (!userStore) storesByUser.set(userId, (userStore = createUserStore(userId)));
    return userStore;
  };
}

/**
 * Defines a hook for the draft of a form that may close before it is submitted: because its message is
 * removed, the window gets narrow, the user clicks outside, or the client restarts. The draft is restored
 * when the form opens again, until `discard`. The parameters are those of `defineDrafts`.
 */
export function defineDraft<Value>(kind: string, toStored: (value: Value) => Value | null) {
  const useDrafts = defineDrafts(kind, toStored);
  return (id: string | number) => {
    const { store, change } = useDrafts();
    const name = String(id);
    const value = useStore(store, ({ drafts }) => drafts[name]);
    const isLoaded = useStore(store, (all) => all.isLoaded);
    const actions = useMemo(
      () => ({
        /** Returns the current draft. */
        read: () => store.getState().drafts[name],
        save: (next: Value) => change(name, next),
        discard: () => change(name, undefined),
      }),
      [store, change, name],
    );
    return { value, isLoaded, ...actions };
  };
}
