import { Suspense, useEffect, useState, type ComponentType } from 'react';
import { lazyPart } from './lazy-part';
import { soon } from './soon';

let settle: () => void;
const settled = new Promise<void>((done) => {
  settle = done;
});
let isWatching = false;

/** Fetches what will be needed soon, once the first screen stands. Where that fails, the first use tries again. */
export function afterFirstScreen(load: () => Promise<unknown>): void {
  settled.then(load).catch(() => undefined);
}

/**
 * A part of the first screen that nobody sees at first: a closed panel, dialogs, notices. It draws nothing until that
 * screen stands and the page has a moment; then all such parts are fetched, and from then on drawn at once. Until then,
 * a moment after the start, it hears no events.
 */
export function laterPart<Props extends object>(load: () => Promise<ComponentType<Props>>) {
  const Part = lazyPart(load);
  let isAtHand = false;
  const fetchPart = async () => {
    await Part.preload();
    isAtHand = true;
  };
  afterFirstScreen(fetchPart);

  return function LaterPart(props: Props) {
    const [isDrawn, setDrawn] = useState(isAtHand);
    useEffect(() => {
      if (!isWatching) soon(settle);
      isWatching = true;
      if (!isDrawn)
        settled.then(fetchPart).then(
          () => setDrawn(true),
          (failure: unknown) => console.error('A part of the screen could not be loaded:', failure),
        );
    }, [isDrawn]);
    return isDrawn ? (
      <Suspense>
        <Part {...props} />
      </Suspense>
    ) : null;
  };
}
