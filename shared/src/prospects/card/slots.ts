import type { ReactNode } from 'react';
import type { ComposerQuote } from '@/conversation/types';
import { defineSlot } from '@/platform/slots';

export interface QuoteStepProps {
  quotes: readonly ComposerQuote[];
  onPress: () => void;
  /** Draws the button with the press that it is given. */
  children: (press: () => void) => ReactNode;
}

/** Around the button that quotes the first company of a list, while the first-use tour explains an answer. */
export const WalkitQuoteStep = defineSlot<QuoteStepProps>('quote step of the tour', ({ onPress, children }) =>
  children(onPress),
);
