import { createElement, useSyncExternalStore, type ComponentType } from 'react';
import type { lazyPart } from './lazy-part';
import { shownWhenFetched, type PartSize } from './shared-part';

/**
 * A place in one domain's screen that another domain fills later. The owner of the place defines it with the
 * properties it gives and with what stands there until then. The other domain fills it in its `fill-slots.ts`, with a
 * `lazyPart`: a slot costs nothing until it is drawn.
 */
export interface Slot<Props extends object> {
  (props: Props): React.ReactNode;
  fill(component: ComponentType<Props>): void;
  readonly filled: boolean;
  /** Fetches the code of what fills it, so that it is drawn at once. */
  preload(): Promise<unknown>;
}

const nothing = () => null;

export function defineSlot<Props extends object>(
  name: string,
  placeholder: ComponentType<Props> = nothing,
  size: PartSize = 'fits',
): Slot<Props> {
  let current = placeholder;
  const listeners = new Set<() => void>();
  const subscribe = (listener: () => void) => {
    listeners.add(listener);
    return () => listeners.delete(listener);
  };
  const Place = (props: Props) => {
    const component = useSyncExternalStore(subscribe, () => current);
    return shownWhenFetched(createElement(component, props), props, size);
  };
  Place.displayName = `Slot(${name})`;
  return Object.defineProperties(Place, {
    fill: {
      value: (component: ComponentType<Props>) => {
        current = component;
        for (const listener of listeners) listener();
      },
    },
    filled: { get: () => current !== placeholder },
    preload: { value: async () => (current as Partial<ReturnType<typeof lazyPart>>).preload?.() },
  }) as unknown as Slot<Props>;
}
