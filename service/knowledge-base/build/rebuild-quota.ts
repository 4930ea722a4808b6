import type { KbRebuildQuota } from '@/knowledge-base/api/records';
import { ACCOUNTS } from '../../account/seed';
import { DAY, type World } from '../../core';
import { kbRebuilds } from '../seed';

const WINDOWS = { window24h: { limit: 1, lasts: DAY }, window90d: { limit: 3, lasts: 90 * DAY } };

/** The number of remaining rebuilds, and the time of the next possible one if the quota is used up. */
export function rebuildQuotaOf(world: World, owner: string): KbRebuildQuota {
  if (owner === ACCOUNTS.admin.user_id) return { unlimited: true };
  const now = world.clock.now();
  const rebuilds = world
    .ownedBy(kbRebuilds, owner)
    .map(({ at }) => Date.parse(at))
    .toSorted((a, b) => b - a);
  const windowOf = ({ limit, lasts }: { limit: number; lasts: number }) => {
    const recentTimes = rebuilds.filter((time) => time > now - lasts);
    const oldest = recentTimes[limit - 1];
    const resetsAt = oldest === undefined ? null : new Date(oldest + lasts).toISOString();
    return { limit, used: recentTimes.length, resetsAt, nextAvailableAt: resetsAt };
  };
  const [window24h, window90d] = [windowOf(WINDOWS.window24h), windowOf(WINDOWS.window90d)];
  const times = [window24h.resetsAt ?? '', window90d.resetsAt ?? ''].toSorted();
  const resetsAt = times.at(-1) || null;
  return { unlimited: false, window24h, window90d, resetsAt, nextAvailableAt: resetsAt };
}
