import { accountOf, ACCOUNTS } from '../account/seed';
import { recordOf } from '../agents/merge';
import { agents } from '../agents/seed';
import { readMessages } from '../chat/message-store';
import { chats } from '../chat/seed';
import { DEMO_QUESTION, isBuyerRequest } from '../chat/scripts/recognise-request';
import { newestBy } from '../core/resource';
import type { World } from '../core/world';
import { baseOf } from '../knowledge-base/base';
import { filesOf, textOf } from '../knowledge-base/files';
import { files } from '../files/seed';
import { kbRevisions } from '../knowledge-base/seed';
import { EXAMPLE, LAMPS, type Trade } from './example';
import type { Figures, Page } from './figures';
import { goodsIn, goodsNamed, isLatin, statedIn, type Product } from './goods';
import { paperIn } from './attached';
import { readTrade } from './papers';

/** Pages made from uploads, and those that the user has corrected since the world began. */
function ownPages(world: World, user_id: string): Page[] {
  const born = new Date(world.data.born).toISOString();
  const edited = new Set(
    world
      .get(kbRevisions)
      .filter(
        ({ kind, createdAt, user_id: owner }) =>
          owner === user_id && kind === 'file_update' && createdAt > born,
      )
      .flatMap(({ items }) => items.map(({ path }) => path)),
  );
  return filesOf(world, user_id)
    .filter(
      ({ path, sources = [] }) =>
        path.startsWith('/wiki/') &&
        (edited.has(path) || sources.some((one) => one.startsWith('/src/uploads/'))),
    )
    .map((file) => ({ path: file.path, text: textOf(file) }));
}

/** Files that came with messages, the newest first. */
const attached = (world: World, user_id: string): Page[] =>
  world
    .get(files)
    .filter(
      (file) =>
        file.user_id === user_id &&
        file.source === 'attachment' &&
        Date.parse(file.created_at) > world.data.born,
    )
    .toReversed()
    .flatMap(({ key, meta }) => paperIn(world, key, meta.file_name, meta.mime_type));

/** Goods that the user has named himself: in a chat, for an audience, or at last in a search. */
function namedBy(
  world: World,
  user_id: string,
): { told?: Product | undefined; searched?: Product | undefined } {
  const born = new Date(world.data.born).toISOString();
  const isNew = ({ created_at }: { created_at: string | null }) => (created_at ?? '') > born;
  const texts = world
    .get(chats)
    .filter((chat) => chat.user_id === user_id && (chat.last_message_created_at ?? '') > born)
    .flatMap((chat) => readMessages(world, chat))
    .filter((message) => message.type === 'USER' && isNew(message) && message.message !== DEMO_QUESTION)
    .toSorted(newestBy('created_at'))
    .map(({ message }) => message);
  const products = world
    .get(agents)
    .filter((agent) => agent.user_id === user_id && isNew(agent))
    .map(({ prompt_slots }) => recordOf(prompt_slots['seller'])['main_products'])
    .findLast((name): name is string => typeof name === 'string' && name !== '');
  return {
    told: texts.map(statedIn).find(Boolean) ?? (products ? goodsNamed(products) : undefined),
    searched: texts.filter(isBuyerRequest).map(goodsIn).find(Boolean),
  };
}

/** Of somebody of whom no more is known than his goods. */
const onlyGoods = (goods: Product): Partial<Trade> => ({
  goods: [goods],
  markets: [],
  figures: {},
  certificates: { held: [], pending: [] },
});

/**
 * The trade of a user: as his papers tell it, else as he has named it himself, else that of his seeded company, else what he
 * has last searched buyers for.
 */
export function tradeOf(world: World, user_id: string): Trade {
  const base = baseOf(world, user_id);
  const read = readTrade(ownPages(world, user_id)) ?? readTrade(attached(world, user_id));
  const { told, searched } = read ? {} : namedBy(world, user_id);
  const isSeeded = filesOf(world, user_id).some(
    ({ versions }) => Date.parse(versions[0]?.created_at ?? '') < world.data.born,
  );
  const goods = told ?? (isSeeded ? undefined : searched);
  return {
    ...LAMPS,
    ...(read ?? (goods || !isSeeded ? onlyGoods(goods ?? EXAMPLE) : {})),
    isExample: !read && !goods && !isSeeded,
    company: read?.company || base?.displayName || '',
    sender: senderOf(world, user_id, read?.figures),
  };
}

/** Signs where no name is known that buyers can read. */
export const SALES_TEAM = 'Sales Team';

function senderOf(world: World, user_id: string, { contact, english }: Figures = {}): string {
  if (user_id === ACCOUNTS.complete.user_id) return LAMPS.sender;
  const { nickname } = accountOf(world, user_id);
  return [contact, nickname, english].find((name) => name && isLatin(name)) ?? SALES_TEAM;
}
