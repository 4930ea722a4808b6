import { useEffect, useState, useSyncExternalStore } from 'react';
import { useStore } from 'zustand';
import { hasOpenOverlay, subscribeToOverlays, useAutoOpen } from '@/design/overlay';
import { draftKey } from '@/navigation/drafts';
import { useAutoPopupSlot } from '@/routing/navigation-ui';
import { NO_TOUR, type RunningTour } from '@/conversation/tour';
import { useComposerStore } from '../../composer/use-composer-store';
import { phaseOf, type Station } from './flow';
import { followComposerHeight } from './height';
import { createTour } from './run-tour';
import { Spotlight } from './Spotlight';
import { useFreeWay } from './use-free-way';

/** They come with the guide: an answer must not wait for them, nor break where they cannot be fetched. */
export { ListStep, WalkitQuoteStepActive } from './AnswerSteps';

const SHUT: ReadonlySet<Station | null> = new Set(['box', 'send', 'typing', 'asking']);

/** Begins the tour when nothing else wants the user's attention, and shows where it stands. */
export function Guide({ onChange }: { onChange: (tour: RunningTour) => void }) {
  const { stores } = useComposerStore();
  const [tour] = useState(() => createTour(stores));
  const { at, shown } = useStore(tour);
  const isExplainingAnswer = useStore(tour, (state) => phaseOf(state) !== 'idle');
  useEffect(() => tour.open(), [tour]);
  const isRunning = at !== null;
  useEffect(() => (isRunning ? followComposerHeight() : undefined), [isRunning]);

  const isWayFree = useFreeWay(!isRunning);
  const isItsTurn = useAutoPopupSlot('walkit', isWayFree || isRunning);
  const begins = useAutoOpen(isItsTurn && isWayFree);
  useEffect(() => {
    if (begins)
      tour.tell({ type: 'start', chat: draftKey(stores.navigation.getState().selectedConversation) });
  }, [tour, stores, begins]);

  useEffect(() => {
    const next = () => tour.tell({ type: 'next' });
    onChange(at ? { step: shown, isComposerLocked: SHUT.has(at), isExplainingAnswer, next } : NO_TOUR);
  }, [tour, onChange, at, shown, isExplainingAnswer]);

  // Whatever opens over the page is dealt with first; the step is lit again afterwards.
  const isCovered = useSyncExternalStore(subscribeToOverlays, hasOpenOverlay);
  return shown && !isCovered ? <Spotlight key={shown} step={shown} tell={tour.tell} /> : null;
}
