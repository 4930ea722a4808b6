import { createElement, type ComponentType } from 'react';
import type { lazyPart } from './lazy-part';
import { shownWhenFetched, type PartSize } from './shared-part';

/**
 * A place in a screen for something from a floor above, which the screen cannot import. The owner of the place defines it
 * with the properties it gives and with what stands there otherwise. The other one fills it in its `fill-slots.ts`, before
 * anything is drawn, with a `lazyPart`: a slot costs nothing until it is drawn.
 */
export function defineSlot<Props extends object>(
  name: string,
  otherwise: ComponentType<Props> = () => null,
  size: PartSize = 'fits',
) {
  let content = otherwise;
  const Place = (props: Props) => shownWhenFetched(createElement(content, props), props, size);
  Place.displayName = `Slot(${name})`;
  return Object.assign(Place, {
    fill(component: ComponentType<Props>): void {
      content = component;
    },
    /** Fetches the code of what fills it, so that it is drawn at once. */
    preload: async () => (content as Partial<ReturnType<typeof lazyPart>>).preload?.(),
  });
}
