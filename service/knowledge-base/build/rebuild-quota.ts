import type { KbRebuildQuota } from '@/knowledge-base/api/records';
import { ACCOUNTS } from '../../account/seed';
import { DAY, type World } from '../../core';
import { kbRebuilds } from '../seed';

/** The number of remaining rebuilds, and the time of the next possible one if the quota is used up. */
export function rebuildQuotaOf(world: World, owner: string): KbRebuildQuota {
  if (owner === ACCOUNTS.admin.user_id) return { unlimited: true };
  const times = world.ownedBy(kbRebuilds, owner).map(({ at }) => Date.parse(at));
  const windowOf = (limit: number, lasts: number) => {
    const recent = times.filter((time) => time > world.clock.now() - lasts).toSorted((a, b) => b - a);
    const oldest = recent[limit - 1];
    return {
      limit,
      used: recent.length,
      resetsAt: oldest === undefined ? null : new Date(oldest + lasts).toISOString(),
    };
  };
  const [window24h, window90d] = [windowOf(1, DAY), windowOf(3, 90 * DAY)];
  const [, resetsAt] = [window24h.resetsAt ?? '', window90d.resetsAt ?? ''].toSorted();
  return { unlimited: false, window24h, window90d, resetsAt: resetsAt || null };
}
