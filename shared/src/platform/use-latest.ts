import { useLayoutEffect, useRef, type RefObject } from 'react';

/** A ref with the value of the latest render, for callbacks that are called later. */
export function useLatest<T>(value: T): RefObject<T> {
  const latest = useRef(value);
  useLayoutEffect(() => {
    latest.current = value;
  });
  return latest;
}
