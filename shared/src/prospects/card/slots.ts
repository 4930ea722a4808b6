import type { ReactNode } from 'react';
import type { ComposerQuote } from '@/conversation/types';
import { defineSlot } from '@/platform/slots';

export interface QuoteStepProps {
  quotes: readonly ComposerQuote[];
  onPress: () => void;
  /** Renders the button with the given press handler. */
  children: (press: () => void) => ReactNode;
}

/** Wraps the quote button of a list's first company while the first-use tour explains an answer. */
export const WalkitQuoteStep = defineSlot<QuoteStepProps>('quote step of the tour', {
  placeholder: ({ onPress, children }) => children(onPress),
});
