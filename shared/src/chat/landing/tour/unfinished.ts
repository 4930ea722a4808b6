import { readItemSync } from '@/core/storage/page-stores';

/** Holds how far a tour had come when its page was loaded anew. */
export const PHASE_KEY = 'sablewren_web_chat_onboarding_phase';

export const hasUnfinishedTour = (): boolean => readItemSync('sessionStorage', PHASE_KEY) !== null;
