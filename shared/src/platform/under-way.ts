import { useMemo } from 'react';
import { createStore, useStore } from 'zustand';

const running = createStore<Readonly<Record<string, true>>>(() => ({}));

/**
 * One thing that is being done at the service. Whoever leaves its screen meanwhile and comes back finds it still being done,
 * and cannot begin it once more.
 *
 * @param name tells it from all others, with the id of what it is done to
 */
export function useUnderWay(name: string) {
  const isUnderWay = useStore(running, (all) => name in all);
  const run = useMemo(
    () =>
      async (work: () => Promise<unknown>): Promise<void> => {
        if (name in running.getState()) return;
        running.setState({ [name]: true });
        try {
          await work();
        } finally {
          running.setState(({ [name]: _, ...others }) => others, true);
        }
      },
    [name],
  );
  return { isUnderWay, run };
}
