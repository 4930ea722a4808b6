import { defineRestorableState } from '@/platform/restorable-state';
import type { KbOnboardingSource } from '../onboarding/props';

/** An attempt to create a first knowledge base. The form is hidden while sending and comes back after a failure. */
export interface FirstAttempt {
  source: KbOnboardingSource;
  error: string | null;
  /** The last build before it, whose failure is not that of this attempt. */
  earlierTaskId: string | undefined;
}

/** Keeps an attempt that failed after the user had left the page, for the next visit. */
export const useFailedAttempt = defineRestorableState<FirstAttempt>();
