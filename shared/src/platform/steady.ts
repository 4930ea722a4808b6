import { useLayoutEffect, useMemo, useRef } from 'react';
import { useShallow } from 'zustand/react/shallow';

type Functions = Readonly<Record<string, ((...args: never[]) => unknown) | undefined>>;

/**
 * The same functions for as long as the same ones are given, whatever stands behind them: rows that got them do not
 * redraw because their list did.
 */
export function useSteady<Given extends Functions>(given: Given): Given {
  const latest = useRef<Functions>(given);
  useLayoutEffect(() => {
    latest.current = given;
  });
  const names = Object.keys(given)
    .filter((name) => given[name])
    .join();
  return useMemo(() => {
    const steady = (name: string) => [name, (...args: never[]) => latest.current[name]?.(...args)];
    return Object.fromEntries(names.split(',').filter(Boolean).map(steady)) as Given;
  }, [names]);
}

/** The same record for as long as it holds the same: what is handed to rows or effects changes only with one of its fields. */
export const useSteadyRecord = <Given extends object | null>(given: Given): Given =>
  useShallow((now: Given) => now)(given);
