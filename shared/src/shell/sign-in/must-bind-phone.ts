import { isHandoffSessionActive } from '@/core/session';
import { getEnvVar } from '@/core/settings';
import type { UserInfo } from '@/navigation/types';

const normalized = (email: string | null | undefined): string => email?.trim().toLowerCase() ?? '';

/** Accounts that sign in with a password and need no phone number. */
export const isPasswordLoginEmail = (email: string | null | undefined): boolean =>
  getEnvVar('BIND_PHONE_PASSWORD_LOGIN_BYPASS_EMAILS', '')
    .split(',')
    .map(normalized)
    .filter(Boolean)
    .includes(normalized(email));

/** Not while another user's account is viewed: that session cannot change it, and the dialog would cover every page. */
export const mustBindPhone = (user: UserInfo | null): boolean =>
  user !== null && !user.phone && !isPasswordLoginEmail(user.email) && !isHandoffSessionActive();
