/** Remembers on this device that a prompt's first showing has been reported. */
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
