import { createContext } from 'react';

/** Steps of the first-use tour that stand in the composer; their elements carry the id as `data-tour`. */
export const TOUR_STEPS = {
  box: 'chat-vostrin-dialog',
  findCustomers: 'chat-customer-discovery',
  send: 'chat-complete-image',
  askAboutQuote: 'chat-targeted-question',
} as const;

/** The running tour, for as long as one encloses the composer. */
export interface ComposerTour {
  step: string | null;
  next(): void;
}
export const NO_TOUR: ComposerTour = { step: null, next: () => {} };
export const ComposerTourContext = createContext(NO_TOUR);
