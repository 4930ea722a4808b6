import { createContext } from 'react';

/** Steps of the first-use tour, in their order; the element of each carries the id as `data-tour`. */
export const TOUR_STEPS = {
  box: 'chat-vostrin-dialog',
  findCustomers: 'chat-customer-discovery',
  send: 'chat-complete-image',
  list: 'chat-prospect-list-card',
  quote: 'chat-company-quote',
  askAboutQuote: 'chat-targeted-question',
} as const;
export type TourStep = keyof typeof TOUR_STEPS;

/** The running tour, for as long as one encloses the chat. */
export interface RunningTour {
  step: TourStep | null;
  /** The tour explains the composer or writes into it: nobody else does. */
  isShut: boolean;
  /** A demonstration is being answered, or its answer explained. */
  isOnAnswer: boolean;
  next(): void;
}
export const NO_TOUR: RunningTour = { step: null, isShut: false, isOnAnswer: false, next: () => {} };
export const TourContext = createContext(NO_TOUR);
