import { createElement, Suspense, useSyncExternalStore, type ComponentType } from 'react';
import { ClosesWithoutCode } from './closes-without-code';
import type { lazyPart } from './lazy-part';
import { WaitingArea } from './waiting';

/**
 * A place in one domain's screen that another domain fills later. The owner of the place defines it with the
 * properties it gives and with what stands there until then: nothing, or a `lazyPart`. The other domain fills it in its
 * `fill-slots.ts`, with a `lazyPart` too. A slot costs nothing until it is drawn. One that fills a page or a panel
 * shows there that its code is being fetched.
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
  size: 'fills' | 'fits' = 'fits',
): Slot<Props> {
  let current = placeholder;
  const listeners = new Set<() => void>();
  const subscribe = (listener: () => void) => {
    listeners.add(listener);
    return () => listeners.delete(listener);
  };
  const Place = (props: Props) => {
    const component = useSyncExternalStore(subscribe, () => current);
    const part = createElement(component, props);
    return (
      <Suspense fallback={size === 'fills' ? <WaitingArea /> : null}>
        {size === 'fills' ? part : <ClosesWithoutCode dialog={props}>{part}</ClosesWithoutCode>}
      </Suspense>
    );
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
