import { useMemo } from 'react';
import { createStore, useStore, type StoreApi } from 'zustand';
import { useOptionalStore } from '@/platform/use-optional-store';
import { useOptionalAuthStore } from './AuthProvider';

interface Forms<Value> {
  /** The device has told what it holds for this user; it holds nothing for guests. */
  isLoaded: boolean;
  begun: Readonly<Record<string, Value>>;
}

async function keepOnDevice<Value>(
  { getState, setState, subscribe }: StoreApi<Forms<Value>>,
  prefix: string,
  toKeep: (value: Value) => Value | null,
  change: (name: string, value: Value | undefined) => void,
): Promise<void> {
  try {
    const { persistDrafts } = await import('../storage/persist-drafts');
    persistDrafts<Value>({
      prefix,
      // What was typed meanwhile is newer.
      restore: (found) => setState(({ begun }) => ({ isLoaded: true, begun: { ...found, ...begun } })),
      read: () =>
        Object.fromEntries(
          Object.entries(getState().begun).flatMap(([name, value]) => {
            const kept = toKeep(value);
            return kept === null ? [] : [[name, kept] as const];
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
 * Gives a hook to what a user has begun to write in a form that may vanish under them: with a message's row, a narrow window, a
 * press beside the dialog, a restart. It is there when the form opens again, until `drop`.
 *
 * @param kind names it on the device
 * @param toKeep what of a form the device gets; null where nothing is written yet. Leave out what is secret
 */
export function defineDraft<Value>(kind: string, toKeep: (value: Value) => Value | null) {
  // By user: colleagues see the same chats.
  const users = new Map<string | undefined, ReturnType<typeof open>>();
  function open(userId: string | undefined) {
    const store = createStore<Forms<Value>>(() => ({ isLoaded: false, begun: {} }));
    const change = (name: string, value: Value | undefined) =>
      store.setState(({ begun: { [name]: _, ...others } }) => ({
        begun: value === undefined ? others : { ...others, [name]: value },
      }));
    if (userId) void keepOnDevice(store, `${kind}_${userId}_`, toKeep, change);
    return { store, change };
  }
  return (of: string | number) => {
    const userId = useOptionalStore(useOptionalAuthStore(), ({ authData }) => authData?.userId, undefined);
    let forms = users.get(userId);
    if (!forms) users.set(userId, (forms = open(userId)));
    const { store, change } = forms;
    const name = String(of);
    const value = useStore(store, ({ begun }) => begun[name]);
    const isLoaded = useStore(store, (all) => all.isLoaded);
    const actions = useMemo(
      () => ({
        /** As it is by now. */
        read: () => store.getState().begun[name],
        save: (next: Value) => change(name, next),
        discard: () => change(name, undefined),
      }),
      [store, change, name],
    );
    return { value, isLoaded, ...actions };
  };
}
