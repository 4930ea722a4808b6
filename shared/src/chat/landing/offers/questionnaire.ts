import { getEnvVar } from '@/core/settings';
import { readUtc } from '@/platform/time';

const DAY_MS = 86_400_000;
const NEW_USER_DAYS = 3;
/** Points of a new account. Users who have spent some get the questionnaire for existing users. */
const NEW_USER_POINTS = 100;

const isRegisteredWithinDays = (registeredAt: string | null | undefined, days: number): boolean =>
  Date.now() - (readUtc(registeredAt)?.getTime() ?? 0) <= days * DAY_MS;

/** Returns null if no questionnaire is configured. */
export function questionnaireAddress(
  userId: string,
  registeredAt: string | null | undefined,
  credit: number,
): string | null {
  const isNew = isRegisteredWithinDays(registeredAt, NEW_USER_DAYS) && credit >= NEW_USER_POINTS;
  const address = getEnvVar(isNew ? 'NEW_USER_QUESTIONNAIRE_URL' : 'OLD_USER_QUESTIONNAIRE_URL', '');
  if (!URL.canParse(address)) return null;
  const filled = new URL(address);
  filled.searchParams.append('prefill_user_id', userId);
  return filled.href;
}
