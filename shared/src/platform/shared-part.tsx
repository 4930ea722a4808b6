import { createElement, Suspense, type ComponentType, type FunctionComponent, type ReactNode } from 'react';
import { CloseOnMissingCode } from './close-on-missing-code';
import { lazyPart } from './lazy-part';
import { LoadingArea } from './loading-area';

/** Parts that fill a page or panel show a loading indicator while their code loads; others show nothing. */
export type PartSize = 'fills' | 'fits';

export const renderWhenLoaded = (part: ReactNode, inputs: object, size: PartSize) => (
  <Suspense fallback={size === 'fills' ? <LoadingArea /> : null}>
    {size === 'fills' ? part : <CloseOnMissingCode dialog={inputs}>{part}</CloseOnMissingCode>}
  </Suspense>
);

/**
 * A `lazyPart` that needs no surrounding `Suspense`. Used for components that a domain provides to other domains, or a
 * folder to other folders; they are listed in the `shared-parts.ts` of the domain.
 */
export function sharedPart<Props extends object>(
  load: () => Promise<ComponentType<Props>>,
  size: PartSize = 'fits',
): FunctionComponent<Props> {
  const Part = lazyPart(load);
  return (props) => renderWhenLoaded(createElement(Part, props), props, size);
}
