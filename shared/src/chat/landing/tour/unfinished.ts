/** Holds how far a tour had come when its page was loaded anew. */
export const PHASE_KEY = 'sablewren_web_chat_onboarding_phase';

export function hasUnfinishedTour(): boolean {
  try {
    return sessionStorage.getItem(PHASE_KEY) !== null;
  } catch {
    return false;
  }
}
