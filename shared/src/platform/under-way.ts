import { useMemo } from 'react';
import { createStore, useStore } from 'zustand';

const running = createStore<Readonly<Record<string, unknown>>>(() => ({}));

/**
 * What is being done at the service with one thing. Whoever leaves its screen meanwhile and comes back finds it still being
 * done, and begins nothing beside it.
 *
 * @param name tells the thing from all others, by its id
 */
export function useUnderWay<Deed = true>(name: string) {
  const doing = useStore(running, (all) => all[name] as Deed | undefined);
  const run = useMemo(
    () =>
      async (deed: Deed, work: () => Promise<unknown>): Promise<void> => {
        if (name in running.getState()) return;
        running.setState({ [name]: deed });
        try {
          await work();
        } finally {
          running.setState(({ [name]: _, ...others }) => others, true);
        }
      },
    [name],
  );
  return { doing, run };
}
