import {
  useCallback,
  useContext,
  useEffect,
  useLayoutEffect,
  useRef,
  useState,
  useSyncExternalStore,
} from 'react';
import { useAuthContext } from '@/core/auth';
import type { ApiResult, FailedResult } from '@/core/http';
import { onFirstUse } from '@/platform/on-first-use';
import { onReturn } from '@/platform/on-return';
import { AccountReadingsContext } from './account-readings';
import type { Question, Watch } from './engine';

export interface Reading<Data> {
  /** The last answer. It stays while it is read again, and when that fails. */
  data: Data | undefined;
  /** The answer for this key is not there yet. */
  isLoading: boolean;
  /** What the last attempt ended in; null again while another one is on its way. */
  failure: FailedResult | null;
  /** Reads again; what is shown stays meanwhile. Always the same function. Gives the new answer, or nothing if it failed. */
  retry: () => Promise<Data | undefined>;
  /** After a write: puts the change into what is shown, here and wherever else the same key is read. */
  change: (update: (data: Data) => Data) => void;
}

export interface ReadingOptions {
  /** An answer younger than this is not read again when a screen opens. */
  freshForMs?: number;
  /** Shows the last key's answer for as long as a new key has none: for searches and pages of a list. */
  keepPreviousData?: boolean;
  /** The answer goes with the last screen that shows it: for forms, which must not begin with an old one. */
  discardOnClose?: boolean;
  /** Also reads without a signed-in user. */
  forGuests?: boolean;
}

let engine: typeof import('./engine') | undefined;
const loadEngine = onFirstUse(async () => (engine = await import('./engine')));
const nothing = () => undefined;

/**
 * Reads something for a screen. The key says what: its parts are plain values, and whoever uses the same key shares
 * the answer. With `null` for a key nothing is read. What failed is read again once the computer is back online, or the user
 * at the window: a hotel's network lets nobody through before they have signed in there, in a browser.
 */
export function useReading<Data>(
  key: readonly unknown[] | null,
  read: (signal: AbortSignal) => Promise<ApiResult<Data>>,
  {
    freshForMs = 0,
    keepPreviousData = false,
    discardOnClose = false,
    forGuests = false,
  }: ReadingOptions = {},
): Reading<Data> {
  const account = useContext(AccountReadingsContext);
  const userId = useAuthContext((state) => state.authData?.userId ?? '');
  const isSignedIn = useAuthContext((state) => state.isAuthenticated);
  const isOn = key !== null && (isSignedIn || forGuests);
  const question: Question<Data> = {
    key: key && [userId, ...key],
    read,
    isOn,
    freshForMs,
    keepPreviousData,
    discardOnClose,
  };

  // The library is no part of the first screen: it comes with the first thing that is read.
  const [watch, setWatch] = useState<Watch<Data> | null>(() =>
    engine ? new engine.Watch(account, question) : null,
  );
  const [missing, setMissing] = useState<FailedResult | null>(null);
  const latest = useRef({ watch, question });
  useLayoutEffect(() => {
    latest.current = { watch, question };
  });
  useEffect(() => {
    if (!isOn || watch || missing) return;
    loadEngine().then(
      ({ Watch: Eye }) => setWatch(new Eye(account, latest.current.question)),
      (reason: Error) => setMissing({ error: reason.message, status: 500 }),
    );
  }, [isOn, watch, missing, account]);

  useSyncExternalStore(
    useCallback((listener) => watch?.subscribe(listener) ?? nothing, [watch]),
    watch?.snapshot ?? nothing,
  );
  useEffect(() => watch?.ask(question));
  const state = watch?.stateOf(question) ?? { data: undefined, isLoading: !missing, failure: missing };
  const hasFailed = state.failure !== null;

  const retry = useCallback(async () => {
    setMissing(null);
    const { watch: now, question: asked } = latest.current;
    return asked.isOn ? now?.again() : undefined;
  }, []);
  const change = useCallback((update: (data: Data) => Data) => latest.current.watch?.change(update), []);
  // With the drawing that says so, or the very moment of coming back could be missed.
  useLayoutEffect(() => {
    if (!hasFailed) return;
    const join = () => {
      setMissing(null);
      if (latest.current.question.isOn) latest.current.watch?.join();
    };
    return onReturn(join);
  }, [hasFailed]);
  return { ...state, isLoading: key !== null && state.isLoading, retry, change };
}
