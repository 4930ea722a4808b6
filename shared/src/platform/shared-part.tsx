import { createElement, Suspense, type ComponentType, type FunctionComponent, type ReactNode } from 'react';
import { ClosesWithoutCode } from './closes-without-code';
import { lazyPart } from './lazy-part';
import { WaitingArea } from './waiting';

/** What fills a page or a panel shows there that its code is being fetched. Anything else is not missed until then. */
export type PartSize = 'fills' | 'fits';

export const shownWhenFetched = (part: ReactNode, inputs: object, size: PartSize) => (
  <Suspense fallback={size === 'fills' ? <WaitingArea /> : null}>
    {size === 'fills' ? part : <ClosesWithoutCode dialog={inputs}>{part}</ClosesWithoutCode>}
  </Suspense>
);

/**
 * A `lazyPart` that can stand anywhere: whoever draws it needs no `Suspense` around it, nor its room's code before. What
 * the rooms of a domain show of each other, and other domains of them, is listed in the domain's `shared-parts.ts`.
 */
export function sharedPart<Props extends object>(
  load: () => Promise<ComponentType<Props>>,
  size: PartSize = 'fits',
): FunctionComponent<Props> {
  const Part = lazyPart(load);
  return (props) => shownWhenFetched(createElement(Part, props), props, size);
}
