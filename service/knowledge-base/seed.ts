import { ACCOUNTS, type AccountName } from '../account/seed';
import { DAY, defineData, HOUR, MINUTE, type SeedContext } from '../core';
import { pastTask, type KbSiteRecord, type KbUpload, type KnowledgeBase } from './records';
import { HARBOUR, HILLS, histories, LANDENG } from './seeded/history';
import { writeChanges, type KbLists } from './write-changes';

const base = (name: AccountName, displayName: string, site: string | null, ready = true): KnowledgeBase => ({
  user_id: ACCOUNTS[name].user_id,
  displayName,
  websiteUrl: site && `https://${site}`,
  ready,
  gifted: ready,
});
/** Accounts that are not listed have none. */
export const knowledgeBases = defineData('knowledge-bases', (): KnowledgeBase[] => [
  base('complete', LANDENG.name, LANDENG.site),
  base('quota', HARBOUR.name, HARBOUR.site),
  base('expired', HILLS.name, HILLS.site),
  base('nopoints', '青屿五金', null),
  base('admin', '陆上贸易', null),
  base('invited', 'Slow', 'slow.example', false),
  base('password', '演示公司', 'broken.example', false),
]);

export const kbSites = defineData('kb-sites', ({ ago }): KbSiteRecord[] => {
  const site = (
    id: number,
    name: AccountName,
    host: string,
    more: Partial<KbSiteRecord> = {},
  ): KbSiteRecord => ({
    id,
    user_id: ACCOUNTS[name].user_id,
    url: `https://${host}`,
    host,
    status: 'ok',
    lastCrawledAt: ago(2 * DAY),
    isPrimary: true,
    identityVerdict: 'verified',
    ...more,
  });
  const further = { isPrimary: false, lastCrawledAt: null };
  return [
    site(1, 'complete', LANDENG.site),
    site(2, 'complete', 'shop.landeng.example', { ...further, identityVerdict: 'user_confirmed' }),
    site(3, 'complete', 'old.landeng.example', { ...further, status: 'failed', identityVerdict: null }),
    site(4, 'quota', HARBOUR.site),
    site(5, 'expired', HILLS.site),
    site(7, 'invited', 'slow.example', { status: 'pending', lastCrawledAt: null }),
    site(6, 'password', 'broken.example', { status: 'failed', lastCrawledAt: null }),
  ];
});

/** Times of earlier rebuilds. */
export const kbRebuilds = defineData('kb-rebuilds', ({ ago }): { user_id: string; at: string }[] =>
  [23 * HOUR + 40 * MINUTE, 50 * DAY].map((since) => ({ user_id: ACCOUNTS.expired.user_id, at: ago(since) })),
);
export const kbUploads = defineData('kb-uploads', (): KbUpload[] => []);

/** Replays the seeded histories; each of the parts below uses one of the resulting lists. */
function replayHistories({ ago }: SeedContext): KbLists {
  const lists: KbLists = { files: [], revisions: [], tasks: [] };
  let id = 100;
  const newId = (kind: string) => `${kind}-${(id += 1)}`;
  for (const [name, own] of Object.entries(histories())) {
    const { user_id } = ACCOUNTS[name as AccountName];
    for (const { since, commit, task } of own) {
      const time = ago(since);
      if (commit) writeChanges(lists, user_id, commit, { time, newId });
      else lists.tasks.push(pastTask(newId('kb-task'), user_id, time));
      Object.assign(lists.tasks.at(-1) ?? {}, task);
    }
  }
  for (const file of lists.files) file.is_favorite = file.path.includes('报价');
  return lists;
}

export const kbFiles = defineData('kb-files', (seeding) => replayHistories(seeding).files);
export const kbRevisions = defineData('kb-revisions', (seeding) => replayHistories(seeding).revisions);
export const kbTasks = defineData('kb-tasks', (seeding) => replayHistories(seeding).tasks);
