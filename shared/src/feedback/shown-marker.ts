import { readItemSync, writeItemSync } from '@/core/storage/page-stores';
import { markFeedbackShown } from './api';

const KEY = 'sw_feedback_shown_';

export const hasReportedPromptShown = (prompt: string): boolean =>
  readItemSync('localStorage', KEY + prompt) === '1';
export const markPromptReportedShown = (prompt: string): void =>
  writeItemSync('localStorage', KEY + prompt, '1');

/** Tells the service that a prompt was shown; one with a name only once on this device. */
export function reportPromptShown(scene: string, prompt?: string): void {
  if (prompt !== undefined) {
    if (hasReportedPromptShown(prompt)) return;
    markPromptReportedShown(prompt);
  }
  markFeedbackShown(scene);
}
