import { useEffect, useState, useSyncExternalStore } from 'react';
import { useStore } from 'zustand';
import { hasOpenOverlay, subscribeToOverlays, useAutoOpen } from '@/design/overlay';
import { draftKey } from '@/navigation/drafts';
import { useAutoPopupSlot } from '@/routing/navigation-ui';
import { NO_TOUR, type RunningTour } from '@/conversation/tour';
import { useComposerStore } from '../../composer/use-composer-store';
import { phaseOf, type Stage } from './flow';
import { observeComposerHeight } from './composer-height';
import { createTour } from './run-tour';
import { Spotlight } from './Spotlight';
import { useCanStartTour } from './use-can-start-tour';

/** Loaded together with the guide, so that answers do not depend on them. */
export { ListStep, WalkitQuoteStepActive } from './AnswerSteps';

const LOCKED_STAGES: ReadonlySet<Stage | null> = new Set(['box', 'send', 'typing', 'asking']);

/** Starts the tour when nothing else needs the user's attention, and shows its current step. */
export function Guide({ onChange }: { onChange: (tour: RunningTour) => void }) {
  const composer = useComposerStore();
  const [tour] = useState(() => createTour(composer));
  const { stage, shownStep } = useStore(tour);
  const isExplainingAnswer = useStore(tour, (state) => phaseOf(state) !== 'idle');
  useEffect(() => tour.start(), [tour]);
  const isRunning = stage !== null;
  useEffect(() => (isRunning ? observeComposerHeight() : undefined), [isRunning]);

  const canStart = useCanStartTour(!isRunning);
  const isItsTurn = useAutoPopupSlot('walkit', canStart || isRunning);
  const shouldStart = useAutoOpen(isItsTurn && canStart);
  useEffect(() => {
    if (shouldStart)
      tour.dispatch({ type: 'start', chat: draftKey(composer.navigation.getState().selectedConversation) });
  }, [tour, composer, shouldStart]);

  useEffect(() => {
    const next = () => tour.dispatch({ type: 'next' });
    onChange(
      stage
        ? { step: shownStep, isComposerLocked: LOCKED_STAGES.has(stage), isExplainingAnswer, next }
        : NO_TOUR,
    );
  }, [tour, onChange, stage, shownStep, isExplainingAnswer]);

  // Hidden while a dialog is open; the step is shown again afterwards.
  const isCovered = useSyncExternalStore(subscribeToOverlays, hasOpenOverlay);
  return shownStep && !isCovered ? (
    <Spotlight key={shownStep} step={shownStep} dispatch={tour.dispatch} />
  ) : null;
}
