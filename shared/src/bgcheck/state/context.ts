import { createStoreContext } from '@/platform/store-context';
import type { Checks } from './types';

const checks = createStoreContext<Checks>('useChecks must be used within the page of background checks');
export const ChecksProvider = checks.Provider;
export const useChecks = checks.useContext;
/** The store itself, for its actions, which never change. */
export const useChecksStore = checks.useStoreApi;
