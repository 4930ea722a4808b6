import { useLayoutEffect, useMemo, useRef } from 'react';
import { useShallow } from 'zustand/react/shallow';

type Functions = Readonly<Record<string, ((...args: never[]) => unknown) | undefined>>;

/**
 * Returns functions with a stable identity that call the latest given ones, so that memoized rows do not render again
 * with their list.
 */
export function useStableFunctions<Given extends Functions>(functions: Given): Given {
  const latest = useRef<Functions>(functions);
  useLayoutEffect(() => {
    latest.current = functions;
  });
  const names = Object.keys(functions)
    .filter((name) => functions[name])
    .join();
  return useMemo(() => {
    const createEntry = (name: string) => [name, (...args: never[]) => latest.current[name]?.(...args)];
    return Object.fromEntries(names.split(',').filter(Boolean).map(createEntry)) as Given;
  }, [names]);
}

/**
 * Returns the same object as long as its fields are shallowly equal; for props of memoized rows and effect
 * dependencies.
 */
export const useStableRecord = <Given extends object | null>(record: Given): Given =>
  useShallow((current: Given) => current)(record);
