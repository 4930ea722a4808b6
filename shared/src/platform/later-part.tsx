import { Suspense, useEffect, useRef, useState, type ComponentType } from 'react';
import { emitCrossPlatformEvent, subscribeCrossPlatformEvent, type CrossPlatformEvents } from './events';
import { lazyPart } from './lazy-part';
import { pause } from './pause';
import { soon } from './soon';

const FIRST_PAUSE_MS = 1000;
const LONGEST_PAUSE_MS = 30_000;

let tellPictured: () => void;
let tellSettled: () => void;
const pictured = new Promise<void>((done) => (tellPictured = done));
const settled = new Promise<void>((done) => (tellSettled = done));
/** On their way: parts for which the first picture keeps room. */
const gaps: Promise<unknown>[] = [];
let isWatching = false;

function watchFirstScreen(): void {
  if (isWatching) return;
  isWatching = true;
  requestAnimationFrame(() => setTimeout(tellPictured));
  void pictured.then(() => Promise.allSettled(gaps)).then(() => soon(tellSettled));
}

/** Fetches what will be needed soon, once the first screen stands. Where that fails, the first use tries again. */
export function afterFirstScreen(load: () => Promise<unknown>): void {
  settled.then(load).catch(() => undefined);
}

/** For what nobody asks for again: tries until it is there. */
export async function untilFetched<Value>(
  load: () => Promise<Value>,
  delay = FIRST_PAUSE_MS,
): Promise<Value> {
  try {
    return await load();
  } catch (failure) {
    console.error('A part of the screen could not be loaded:', failure);
    await pause(delay);
    return untilFetched(load, Math.min(delay * 2, LONGEST_PAUSE_MS));
  }
}

type EventName = keyof CrossPlatformEvents;

/** Sends the events again that came before somebody was there to hear them. */
function useMissedEvents(names: readonly EventName[], isHeard: boolean): void {
  const missed = useRef<(() => void)[]>([]);
  useEffect(() => {
    if (isHeard) for (const send of missed.current.splice(0)) send();
    else {
      const subscriptions = names.map((name) =>
        subscribeCrossPlatformEvent(name, (payload) =>
          missed.current.push(() => emitCrossPlatformEvent(name, payload as never)),
        ),
      );
      return () => subscriptions.forEach((subscription) => subscription.remove());
    }
  }, [names, isHeard]);
}

/**
 * A part of the first screen that nobody sees at first: a closed panel, dialogs, notices. It draws nothing until that
 * screen stands and the page has a moment; then all such parts are fetched, and from then on drawn at once. One that
 * `leavesGap` is missed in the first picture: it is fetched right after it, before the others. Events that it `hears`
 * are sent again once it is there, so that a press in the first moment is not lost.
 *
 * What a press opens within a page is such a part, too: as a `lazyPart` it would take the page along where its code
 * cannot be fetched at that moment.
 */
export function laterPart<Props extends object>(
  load: () => Promise<ComponentType<Props>>,
  { leavesGap = false, hears = [] }: { leavesGap?: boolean; hears?: readonly EventName[] } = {},
) {
  const Part = lazyPart(load);
  const turn = leavesGap ? pictured : settled;
  let isAtHand = false;
  const fetching = turn
    .then(() => untilFetched(Part.preload))
    .then(() => {
      isAtHand = true;
    });
  if (leavesGap) gaps.push(turn.then(Part.preload));

  return function LaterPart(props: Props) {
    const [isDrawn, setDrawn] = useState(isAtHand);
    useEffect(() => {
      watchFirstScreen();
      if (!isDrawn) void fetching.then(() => setDrawn(true));
    }, [isDrawn]);
    useMissedEvents(hears, isDrawn);
    return isDrawn ? (
      <Suspense>
        <Part {...props} />
      </Suspense>
    ) : null;
  };
}
