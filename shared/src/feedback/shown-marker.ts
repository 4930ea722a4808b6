import { readItemSync, writeItemSync } from '@/core/storage/page-stores';
import { markFeedbackShown } from './api';

const KEY = 'sw_feedback_shown_';

const hasReportedPromptShown = (prompt: string): boolean =>
  readItemSync('localStorage', KEY + prompt) === '1';
const markPromptReportedShown = (prompt: string): void => writeItemSync('localStorage', KEY + prompt, '1');

/** Reports a prompt as shown; with a key only once on this device. */
export function reportPromptShown(scene: string, prompt?: string): void {
  if (prompt !== undefined) {
    if (hasReportedPromptShown(prompt)) return;
    markPromptReportedShown(prompt);
  }
  markFeedbackShown(scene);
}
