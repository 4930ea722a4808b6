import { useMemo } from 'react';
import { useOptionalAuthStore } from './AuthProvider';

/**
 * Gives a hook to what a user has begun to write in a form that may vanish under them: with a message's row, a narrow window, a
 * press beside the dialog. It is there when the form opens again, until `drop`; a restart forgets it (`keepEntries` does not).
 */
export function defineBegun<Value>() {
  // By user too: colleagues see the same chats.
  const begun = new Map<string, Value>();
  return (name: string | number) => {
    const userId = useOptionalAuthStore()?.getState().authData?.userId;
    const key = `${userId} ${name}`;
    return useMemo(
      () => ({
        read: () => begun.get(key),
        keep: (value: Value) => void begun.set(key, value),
        drop: () => void begun.delete(key),
      }),
      [key],
    );
  };
}
