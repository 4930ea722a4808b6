import { defineLeftBehind } from '@/platform/left-behind';
import type { KbOnboardingSource } from '../onboarding/props';

/** How somebody tried to begin. The form goes away while it is sent, and comes back if that fails. */
export interface FirstAttempt {
  source: KbOnboardingSource;
  urls: string[];
  error: string | null;
}

/** One that was refused when the user had left the page: the next time it shows the address, and why. */
export const useRefusedAttempt = defineLeftBehind<FirstAttempt>();
