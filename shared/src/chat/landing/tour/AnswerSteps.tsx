import { use, useEffect } from 'react';
import { emitCrossPlatformEvent, useCrossPlatformEvent } from '@/platform/events';
import type { QuoteStepProps } from '@/prospects/card/slots';
import type { ChatCardActionCardWithWalkitProps } from '../../cards/results/slots';
import { TourContext, TOUR_STEPS } from '@/conversation/tour';
import { markOnboardingQuoteApplied, saveOnboardingStep5Quote } from './runtime';

// The tour finds these elements by a hidden marker before them: a wrapper would change the layout.

/** Announces the prospect list in the answer to the demo question. */
export function ListStep({ chatId, card, onPress, children }: ChatCardActionCardWithWalkitProps) {
  const tour = use(TourContext);
  const { id: chatCardId, title: chatCardName = '' } = card;
  useEffect(
    () => emitCrossPlatformEvent('chat:onboardingStep4TargetReady', { chatId, chatCardId, chatCardName }),
    [chatId, chatCardId, chatCardName],
  );
  return (
    <>
      <i hidden data-tour={TOUR_STEPS.list} />
      {children(() => {
        onPress();
        if (tour.step === 'list') tour.next();
      })}
    </>
  );
}

/** Marks the button that quotes the first company of the list. */
export function WalkitQuoteStepActive({ quotes, onPress, children }: QuoteStepProps) {
  const tour = use(TourContext);
  const [company] = quotes;
  useEffect(() => {
    if (company) saveOnboardingStep5Quote(company);
    // oxlint-disable-next-line react/exhaustive-deps -- each render creates a new object for the same company
  }, [company?.id, company?.display_name]);
  // "Next" in the tour does the same as pressing the button.
  useCrossPlatformEvent('chat:onboardingTriggerFirstQuote', onPress);
  return (
    <>
      <i hidden data-tour={TOUR_STEPS.quote} />
      {children(() => {
        onPress();
        if (tour.step !== 'quote') return;
        markOnboardingQuoteApplied();
        tour.next();
      })}
    </>
  );
}
