/*
 * Gives the panels access to the store of the dialog that surrounds them, with an error text for
 * use outside it.
 */
import { createStoreContext } from '@/platform/store-context';
import type { PhoneBindState } from './phone-bind-store';

export const PhoneBindContext = createStoreContext<PhoneBindState>(
  'usePhoneBindUpgrade must be used within the binding dialog',
);
export const usePhoneBindUpgrade = PhoneBindContext.useContext;
