import { readItemSync, writeItemSync } from '@/core/storage/page-stores';

const DISMISS_KEY_PREFIX = 'sablewren_web_chat_kb_setup_banner_dismissed_v1';

/** Dismissals are stored per user. */
export const dismissalKey = (userId: string | undefined): string =>
  `${DISMISS_KEY_PREFIX}:${userId || 'anon'}`;

export const readDismissed = (key: string): boolean => readItemSync('localStorage', key) === '1';
export const writeDismissed = (key: string): void => writeItemSync('localStorage', key, '1');
