import { createContext } from 'react';

/** The steps of the first-use tour, in order. Their elements have the id as `data-tour`. */
export const TOUR_STEPS = {
  box: 'chat-vostrin-dialog',
  findCustomers: 'chat-customer-discovery',
  send: 'chat-complete-image',
  list: 'chat-prospect-list-card',
  quote: 'chat-company-quote',
  askAboutQuote: 'chat-targeted-question',
} as const;
export type TourStep = keyof typeof TOUR_STEPS;

/** The state of the running tour. */
export interface RunningTour {
  step: TourStep | null;
  /** The tour is explaining the composer or typing into it; the user cannot use it. */
  isComposerLocked: boolean;
  /** The demonstration's answer is being generated or explained. */
  isExplainingAnswer: boolean;
  next(): void;
}
export const NO_TOUR: RunningTour = {
  step: null,
  isComposerLocked: false,
  isExplainingAnswer: false,
  next: () => {},
};
export const TourContext = createContext(NO_TOUR);
