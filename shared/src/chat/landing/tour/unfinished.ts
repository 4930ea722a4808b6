import { readItemSync } from '@/core/storage/page-stores';

/** Stores the tour's phase for a reload of the page. */
export const PHASE_KEY = 'sablewren_web_chat_onboarding_phase';

export const hasUnfinishedTour = (): boolean => readItemSync('sessionStorage', PHASE_KEY) !== null;
