import type { ReactNode } from 'react';
import type { ComposerQuote } from '@/conversation/types';
import { defineSlot } from '@/platform/slots';

export interface QuoteStepProps {
  enabled: boolean;
  title: string;
  content: string;
  quotes: readonly ComposerQuote[];
  onPress: () => void;
  /** Draws the button with the press that it is given. */
  children: (press: () => void) => ReactNode;
}

/** Around the button that quotes a company: the first-use tour of the chat stops at it. Without the tour it is a plain button. */
export const WalkitQuoteStep = defineSlot<QuoteStepProps>('quote step of the tour', ({ onPress, children }) =>
  children(onPress),
);
