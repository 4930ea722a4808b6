const PREFIX = 'sablewren_web_chat_kb_setup_banner_dismissed_v1';

/** Each user of the machine dismisses the banner for themselves. */
export const dismissalKey = (userId: string | null | undefined): string => `${PREFIX}:${userId || 'anon'}`;

export function readDismissed(key: string): boolean {
  try {
    return localStorage.getItem(key) === '1';
  } catch {
    return false;
  }
}

export function writeDismissed(key: string): void {
  try {
    localStorage.setItem(key, '1');
  } catch {
    // Then it comes back next time.
  }
}
