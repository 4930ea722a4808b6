import { useMemo } from 'react';
import { createStore, useStore } from 'zustand';

const pendingActions = createStore<Readonly<Record<string, unknown>>>(() => ({}));

/**
 * Runs an action of an entry and stores that it is pending outside of the component. If the user leaves the screen and
 * returns, the action is still shown as pending and cannot be started a second time.
 *
 * @param name unique name of the entry, containing its id
 */
export function usePendingAction<Action = true>(name: string) {
  const pending = useStore(pendingActions, (all) => all[name] as Action | undefined);
  const run = useMemo(
    () =>
      async (action: Action, callback: () => Promise<unknown>): Promise<void> => {
        if (name in pendingActions.getState()) return;
        pendingActions.setState({ [name]: action });
        try {
          await callback();
        } finally {
          pendingActions.setState(({ [name]: _, ...others }) => others, true);
        }
      },
    [name],
  );
  return { pending, run };
}
