import { Suspense, useEffect, useRef, useState, type ComponentType } from 'react';
import { emitCrossPlatformEvent, subscribeCrossPlatformEvent, type CrossPlatformEvents } from './events';
import { lazyPart } from './lazy-part';
import { pause } from './pause';
import { runWhenIdle } from './run-when-idle';

const FIRST_RETRY_DELAY_MS = 1000;
const MAX_RETRY_DELAY_MS = 30_000;

/**
 * The order in which code is loaded at the start: the first screen, after its first paint the later parts that are
 * visible, and when these are complete and the page is idle, everything else.
 */

let resolveFirstPaint: () => void;
let resolveFirstScreen: () => void;
const firstPaint = new Promise<void>((resolve) => (resolveFirstPaint = resolve));
/** Resolves when the visible parts are complete and the page is idle, or after the first press. */
const firstScreen = new Promise<void>((resolve) => (resolveFirstScreen = resolve));
/** The first load attempts of all parts that are visible at the start. */
const visiblePartLoads: Promise<unknown>[] = [];

let isWatching = false;
/** Starts this order; called by the first later part that is mounted. */
function watchFirstScreen(): void {
  if (isWatching) return;
  isWatching = true;
  requestAnimationFrame(() => setTimeout(resolveFirstPaint));
  void firstPaint
    .then(() => Promise.allSettled(visiblePartLoads))
    .then(() => runWhenIdle(resolveFirstScreen));
  // On a slow computer this takes seconds, but a press may open any of the other parts.
  for (const press of ['click', 'contextmenu'])
    document.addEventListener(press, () => setTimeout(resolveFirstScreen), { capture: true, once: true });
}

/** Preloads code after the first screen is complete. Errors are ignored, as the first use loads it again. */
export function afterFirstScreen(load: () => Promise<unknown>): void {
  firstScreen.then(load).catch(() => undefined);
}

/** Loads something with retries until it succeeds; for parts that the user cannot request again. */
export async function retryUntilLoaded<Value>(
  load: () => Promise<Value>,
  delay = FIRST_RETRY_DELAY_MS,
): Promise<Value> {
  try {
    return await load();
  } catch (error) {
    console.error('A part of the screen could not be loaded:', error);
    await pause(delay);
    return retryUntilLoaded(load, Math.min(delay * 2, MAX_RETRY_DELAY_MS));
  }
}

type EventName = keyof CrossPlatformEvents;

/** Records events until the part is loaded, then emits them again. */
function useMissedEvents(names: readonly EventName[], isLoaded: boolean): void {
  const missed = useRef<(() => void)[]>([]);
  useEffect(() => {
    if (isLoaded) for (const emit of missed.current.splice(0)) emit();
    else {
      const subscriptions = names.map((name) =>
        subscribeCrossPlatformEvent(name, (payload) =>
          missed.current.push(() => emitCrossPlatformEvent(name, payload as never)),
        ),
      );
      return () => subscriptions.forEach((subscription) => subscription.remove());
    }
  }, [names, isLoaded]);
}

/**
 * A component that is not needed for the first screen: a closed panel, dialogs, notices. Unlike a `lazyPart`, it is
 * loaded without being rendered first: when the first screen is complete and the page is idle, or after the first press. Until
 * then it renders nothing. With `isVisibleAtStart` it is loaded directly after the first paint, before the others. Events in
 * `eventsToReplay` are emitted again when it is loaded, so that early clicks are not lost.
 *
 * Also use it for elements that open within a page: if the code of a `lazyPart` cannot be loaded, the whole page fails.
 */
export function laterPart<Props extends object>(
  load: () => Promise<ComponentType<Props>>,
  {
    isVisibleAtStart = false,
    eventsToReplay = [],
  }: { isVisibleAtStart?: boolean; eventsToReplay?: readonly EventName[] } = {},
) {
  const Part = lazyPart(load);
  const loadTrigger = isVisibleAtStart ? firstPaint : firstScreen;
  let isPartLoaded = false;
  const loading = loadTrigger
    .then(() => retryUntilLoaded(Part.preload))
    .then(() => {
      isPartLoaded = true;
    });
  // Only the first attempt: a part that cannot be loaded must not delay the others.
  if (isVisibleAtStart) visiblePartLoads.push(loadTrigger.then(Part.preload));

  return function LaterPart(props: Props) {
    const [isLoaded, setLoaded] = useState(isPartLoaded);
    useEffect(() => {
      watchFirstScreen();
      if (!isLoaded) void loading.then(() => setLoaded(true));
    }, [isLoaded]);
    useMissedEvents(eventsToReplay, isLoaded);
    return isLoaded ? (
      <Suspense>
        <Part {...props} />
      </Suspense>
    ) : null;
  };
}
