import { ACCOUNTS } from '../account/seed';
import { historyOf } from '../chat/history/build';
import { chats } from '../chat/seed';
import { defineData, type World } from '../core';
import { fillPools } from '../outreach/pool/sample-pools';
import { companiesOfMany } from './companies-of-many';
import { newSeaGroup, newTag, type ProspectCompany, type ProspectTag, type SeaGroup } from './records';
import sampleTags from './sample-tags.json?raw';
import { specialCompanies } from './special-companies';

/** A list that was extended later: this many of its companies are from earlier rounds. */
const EXTENDED_LIST = { card: 103, earlier: 25 };
const TAGS = [[1], [], [11], [], [2, 12], []];
const GROUPS = [2, null, 1, null, null, 3];

/** All companies found in the seeded conversations, and a few special cases. */
export const companies = defineData('prospects', (seeding): ProspectCompany[] => {
  const foundCompanies = seeding.world
    .get(chats)
    // Only the sample chats; chats created later have higher ids.
    .filter(({ id }) => id < 10_000)
    .flatMap((chat) => historyOf(chat).companies)
    // Copies the companies, because the conversations keep their own; several conversations may contain the
    // same company.
    .filter(({ id }, index, all) => all.findIndex((company) => company.id === id) === index)
    .map((company) => ({ ...company }));
  const mine = foundCompanies.filter(({ user_id }) => user_id === ACCOUNTS.complete.user_id);
  for (const [index, company] of mine.entries()) {
    company.tag_ids = [...(TAGS[index % TAGS.length] ?? [])];
    company.sea_group_id = GROUPS[index % GROUPS.length] ?? null;
    company.is_read = index % 4 > 0;
  }
  const extended = mine.filter(({ chat_card_ids }) => chat_card_ids.includes(EXTENDED_LIST.card));
  for (const company of extended.slice(0, EXTENDED_LIST.earlier))
    company.earlier_round_card_ids = [EXTENDED_LIST.card];
  const colleagueCompany = foundCompanies.find(({ user_id }) => user_id === ACCOUNTS.quota.user_id);
  if (colleagueCompany) colleagueCompany.tag_ids = [1];
  const all = [...foundCompanies, ...specialCompanies(seeding)];
  fillPools(all.filter(({ user_id }) => user_id === ACCOUNTS.complete.user_id));
  return all;
});

/** All companies of a user, including those in the recycle bin. */
export const companiesOf = (world: World, user_id: string): ProspectCompany[] => [
  ...(user_id === ACCOUNTS.many.user_id ? companiesOfMany(world) : []),
  ...world.ownedBy(companies, user_id),
];

/** Tags of the system and of the account `complete`. The last one filters by a deleted tag, so it matches no company. */
export const prospectTags = defineData('prospect-tags', ({ read }): ProspectTag[] =>
  (read(sampleTags) as ProspectTag[]).map((tag) => ({
    ...newTag(tag.id, ACCOUNTS.complete.user_id, tag.name),
    ...tag,
  })),
);

const groupsOf = (user_id: string, first: number, names: string[]): SeaGroup[] =>
  names.map((name, index) => newSeaGroup(first + index, user_id, name, index + 1));

export const seaGroups = defineData('sea-groups', (): SeaGroup[] => [
  // The last group is empty.
  ...groupsOf(ACCOUNTS.complete.user_id, 1, ['默认分组', '欧洲照明', '北美渠道', '明年再联系']),
  ...groupsOf(ACCOUNTS.many.user_id, 11, ['默认分组', '欧洲', '其他市场']),
]);
