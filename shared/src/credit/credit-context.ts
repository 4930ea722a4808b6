import { createStoreContext } from '@/platform/store-context';
import type { CreditState } from './create-credit-store';

export const creditContext = createStoreContext<CreditState>(
  'useCreditContext must be used within a CreditProvider',
);
export const useCreditContext = creditContext.useContext;
/** The store itself, for reading inside callbacks. */
export const useCreditStore = creditContext.useStoreApi;
