import { ACCOUNTS } from '../account/seed';
import { historyOf } from '../chat/history/build';
import { chats } from '../chat/seed';
import { part, type World } from '../core/world';
import { fillPools } from '../outreach/pool/seeded';
import { crowdOf } from './crowd';
import type { ProspectCompany, ProspectTag, SeaGroup } from './records';
import { specialCompanies } from './special';

/** The list that a chat has added to: so many of its companies are from earlier rounds. */
const GROWN_LIST = { card: 103, earlier: 25 };
const TAGS = [[1], [], [11], [], [2, 12], []];
const GROUPS = [2, null, 1, null, null, 3];

/** Everything that the seeded conversations found, and a few companies that are unusual. */
export const companies = part('prospects', (seeding): ProspectCompany[] => {
  const found = seeding.world
    .get(chats)
    .filter(({ id }) => id < 10_000)
    .flatMap((chat) => historyOf(chat).companies)
    // The conversations keep theirs as they were found. Several may be about one.
    .filter(({ id }, index, all) => all.findIndex((company) => company.id === id) === index)
    .map((company) => ({ ...company }));
  const mine = found.filter(({ user_id }) => user_id === ACCOUNTS.complete.user_id);
  for (const [index, company] of mine.entries()) {
    company.tag_ids = [...(TAGS[index % TAGS.length] ?? [])];
    company.sea_group_id = GROUPS[index % GROUPS.length] ?? null;
    company.is_read = index % 4 > 0;
  }
  const grown = mine.filter(({ chat_card_ids }) => chat_card_ids.includes(GROWN_LIST.card));
  for (const company of grown.slice(0, GROWN_LIST.earlier))
    company.earlier_round_card_ids = [GROWN_LIST.card];
  const colleagues = found.find(({ user_id }) => user_id === ACCOUNTS.quota.user_id);
  if (colleagues) colleagues.tag_ids = [1];
  const all = [...found, ...specialCompanies(seeding)];
  fillPools(all.filter(({ user_id }) => user_id === ACCOUNTS.complete.user_id));
  return all;
});

/** All companies of a user, also those in the recycle bin. */
export const companiesOf = (world: World, user_id: string): ProspectCompany[] => [
  ...(user_id === ACCOUNTS.many.user_id ? crowdOf(world) : []),
  ...world.get(companies).filter((company) => company.user_id === user_id),
];

const tag = (id: number, name: string, more: Partial<ProspectTag> = {}): ProspectTag => ({
  id,
  user_id: ACCOUNTS.complete.user_id,
  name,
  color: null,
  sort_order: id,
  tag_type: null,
  filter_criteria: null,
  is_deleted: false,
  ...more,
});
const systemTag = (id: number, name: string, color: string) => tag(id, name, { user_id: null, color });
const savedFilter = (id: number, name: string, filter_criteria: Record<string, unknown>) =>
  tag(id, name, { tag_type: 'QUICK_FILTER', filter_criteria });

export const prospectTags = part('prospect-tags', (): ProspectTag[] => [
  systemTag(1, '已询价', '#2F6FEB'),
  systemTag(2, '已寄样', '#18A058'),
  systemTag(3, '已成交', '#D9822B'),
  tag(11, '展会认识'),
  tag(12, '等待报价'),
  tag(13, '去年的名单', { is_deleted: true }),
  savedFilter(21, '德国重点客户', { priorities: ['P1'], country_codes: ['de'] }),
  // Its tag is gone, so it finds nobody.
  savedFilter(22, '去年的客户', { tag_ids: [13] }),
]);

const groupsOf = (user_id: string, first: number, names: string[]): SeaGroup[] =>
  names.map((name, index) => ({
    id: first + index,
    user_id,
    name,
    is_default: !index,
    sort_order: index + 1,
  }));

export const seaGroups = part('sea-groups', (): SeaGroup[] => [
  // Nobody is in the last one.
  ...groupsOf(ACCOUNTS.complete.user_id, 1, ['默认分组', '欧洲照明', '北美渠道', '明年再联系']),
  ...groupsOf(ACCOUNTS.many.user_id, 11, ['默认分组', '欧洲', '其他市场']),
]);
