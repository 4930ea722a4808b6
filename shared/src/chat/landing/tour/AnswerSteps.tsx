import { use, useEffect } from 'react';
import { emitCrossPlatformEvent, useCrossPlatformEvent } from '@/platform/events';
import type { QuoteStepProps } from '@/prospects/card/slots';
import type { ChatCardActionCardWithWalkitProps } from '../../cards/results/slots';
import { TourContext, TOUR_STEPS } from '@/conversation/tour';
import { markOnboardingQuoteApplied, saveOnboardingStep5Quote } from './runtime';

// What others draw keeps its place among its neighbours: a mark in front of it tells the tour where it is.

/** The list in the demonstration's answer says that it is there. */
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

/** The button that quotes the first company of that list. */
export function WalkitQuoteStepActive({ quotes, onPress, children }: QuoteStepProps) {
  const tour = use(TourContext);
  const [company] = quotes;
  useEffect(() => {
    if (company) saveOnboardingStep5Quote(company);
    // oxlint-disable-next-line react/exhaustive-deps -- the same company is another record at each drawing
  }, [company?.id, company?.display_name]);
  // Whoever goes on without a press gets what the press brings.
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
