import { createElement, useSyncExternalStore, type ComponentType } from 'react';
import type { lazyPart } from './lazy-part';
import { renderWhenLoaded, type PartSize } from './shared-part';

/**
 * A placeholder in the screen of one domain for a component of another domain. The first domain defines the slot with
 * its props and an optional placeholder; the other one fills it in its `fill-slots.ts`, with a `lazyPart` or a
 * `laterPart`.
 */
export interface Slot<Props extends object> {
  (props: Props): React.ReactNode;
  fill(component: ComponentType<Props>): void;
  readonly filled: boolean;
  /** Loads the code of the component, so that it renders immediately. */
  preload(): Promise<unknown>;
}

interface SlotOptions<Props extends object> {
  /** Rendered until the slot is filled. */
  placeholder?: ComponentType<Props>;
  size?: PartSize;
}
const Empty = () => null;

export function defineSlot<Props extends object>(
  name: string,
  { placeholder = Empty, size = 'fits' }: SlotOptions<Props> = {},
): Slot<Props> {
  let current = placeholder;
  const listeners = new Set<() => void>();
  const subscribe = (listener: () => void) => {
    listeners.add(listener);
    return () => listeners.delete(listener);
  };
  const SlotView = (props: Props) => {
    const component = useSyncExternalStore(subscribe, () => current);
    return renderWhenLoaded(createElement(component, props), props, size);
  };
  SlotView.displayName = `Slot(${name})`;
  return Object.defineProperties(SlotView, {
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
