import { markFeedbackShown } from './api';

const KEY = 'sw_feedback_shown_';

export function hasReportedPromptShown(prompt: string): boolean {
  try {
    return localStorage.getItem(KEY + prompt) === '1';
  } catch {
    return false;
  }
}

export function markPromptReportedShown(prompt: string): void {
  try {
    localStorage.setItem(KEY + prompt, '1');
  } catch {
    // It may be reported again.
  }
}

/** Tells the service that a prompt was shown; one with a name only once on this device. */
export function reportPromptShown(scene: string, prompt?: string): void {
  if (prompt !== undefined) {
    if (hasReportedPromptShown(prompt)) return;
    markPromptReportedShown(prompt);
  }
  markFeedbackShown(scene);
}
