import { pause } from '@/platform/pause';
import { updateUserInfo } from '@/core/http/user-info';

const RETRY_DELAYS_MS = [300, 900, 1800];

type Marking = 'confirmed' | 'failed' | 'skipped';

const markedUserIds = new Set<string>();
const inFlightByUserId = new Map<string, Promise<Marking>>();

async function mark(userId: string, accessToken: string): Promise<Marking> {
  for (const [attempt, delay] of [...RETRY_DELAYS_MS, null].entries()) {
    const { error } = await updateUserInfo({ user_id: userId, first_accessed: true }, accessToken);
    if (error === undefined) {
      markedUserIds.add(userId);
      return 'confirmed';
    }
    if (delay === null) break;
    console.warn(`[Walkit] first_accessed update failed (attempt ${attempt + 1} of 4), trying again`);
    await pause(delay);
  }
  console.error('[Walkit] first_accessed was NOT persisted — onboarding will replay after refresh');
  return 'failed';
}

/** Marks the tour as seen at the service. Sends one request at a time, and none after a success. */
export function markOnboardingFirstAccessed(userId: string, accessToken: string): Promise<Marking> {
  if (markedUserIds.has(userId)) return Promise.resolve('skipped');
  const running =
    inFlightByUserId.get(userId) ?? mark(userId, accessToken).finally(() => inFlightByUserId.delete(userId));
  inFlightByUserId.set(userId, running);
  return running;
}
