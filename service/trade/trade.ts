import { accountOf, ACCOUNTS } from '../account/seed';
import { newestBy, recordOrEmpty, type World } from '../core';
import { agents } from '../agents/seed';
import { readMessages } from '../chat/message-store';
import { chats } from '../chat/seed';
import { REPLY_HEADING } from '../outreach/texts/quoted-mail';
import { onlyKnown } from '../outreach/texts/sentence';
import { DEMO_QUESTION } from '../chat/demo-question';
import { withoutDetails } from '../chat/knowledge/similarity';
import { OWN_CLAUSE } from '../chat/scripts/named-goods';
import { understand } from '../chat/scripts/understand';
import { baseOf } from '../knowledge-base/knowledge-base';
import { filesOf, fileText } from '../knowledge-base/files';
import { files } from '../files/seed';
import { kbRevisions } from '../knowledge-base/seed';
import { EXAMPLE, LAMPS, SALES_TEAM, type Trade } from './example';
import { factsIn, RECEIVED_MAIL, type CompanyFacts, type Page } from './company-facts';
import { readStatements } from './statements';
import { claimInEnglish } from './claims';
import { COMPANY, namesFor, namesStatedIn, SENDER, translationsOf, withEnglishName } from './english-names';
import { findGoodsIn, findStatedGoods } from './find-goods';
import { goodsByName, type Product } from './goods';
import { uploadedPage } from './uploaded-page';
import { FIRM, personInEnglish } from './names-in-english';
import { readTrade } from './read-trade';

const isEdit = ({ kind }: { kind: string }) => kind === 'file_update';
/** Pages made from uploads, and pages that the user has edited. */
function ownPages(world: World, user_id: string): Page[] {
  const born = new Date(world.data.born).toISOString();
  const edited = new Set(
    world
      .ownedBy(kbRevisions, user_id)
      .filter((one) => isEdit(one) && one.createdAt > born)
      .flatMap(({ items }) => items.map(({ path }) => path)),
  );
  return filesOf(world, user_id)
    .filter(({ path }) => path.startsWith('/wiki/'))
    .filter(
      ({ path, sources }) => edited.has(path) || sources?.some((one) => one.startsWith('/src/uploads/')),
    )
    .map((file) => ({ path: file.path, text: fileText(file) }));
}

const PROFILE = '/deliverables/company-profile.md';
/** The facts in the company's profile, if the user has changed it since it was written. */
function editedFacts(world: World, user_id: string): CompanyFacts {
  const revisions = world.ownedBy(kbRevisions, user_id);
  const written = Math.max(
    world.data.born,
    ...revisions.filter((one) => !isEdit(one)).map(({ createdAt }) => Date.parse(createdAt)),
  );
  const isEdited = revisions.some(
    (one) =>
      isEdit(one) && Date.parse(one.createdAt) >= written && one.items.some(({ path }) => path === PROFILE),
  );
  const profile = isEdited && filesOf(world, user_id).find(({ path }) => path === PROFILE);
  return profile ? factsIn([fileText(profile)]) : {};
}

/** Files attached to chat messages, newest first. */
const attachedPages = (world: World, user_id: string): Page[] =>
  world
    .ownedBy(files, user_id)
    .filter((file) => file.source === 'attachment' && Date.parse(file.created_at) > world.data.born)
    .toReversed()
    .flatMap(({ key, meta }) => uploadedPage(world, key, meta.file_name, meta.mime_type));

/** The goods that the user has named last; "我们还做……" adds to those before. */
function statedGoods([text, ...earlier]: readonly string[]): Product | undefined {
  if (text === undefined) return undefined;
  const [start = '', more] = text.split(/[，,。\s](?=[还也](?:做|生产|有|卖))/);
  // "我们做马蹄铁，还做蹄钉"
  if (more) return statedGoods([more, start, ...earlier]);
  const goods = findStatedGoods(text);
  const isMore = /(?:^|们)[还也](?:做|生产|有|卖)/.test(text);
  if (goods && !isMore && OWN_CLAUSE.test(withoutDetails(text))) return goods;
  const before = statedGoods(earlier);
  if (before) return goods && isMore ? goodsByName(`${before.name}、${goods.name}`) : before;
  // "电机是西门子的" names no goods of his if he has named others.
  return earlier.some((one) => understand(one).goods) ? undefined : goods;
}

/** What the user said in chats: his goods, also those of an audience, facts about his company, and the goods of his last search. */
function saidBy(world: World, user_id: string) {
  const born = new Date(world.data.born).toISOString();
  const isNew = ({ created_at }: { created_at: string | null }) => (created_at ?? '') >= born;
  const messages = world
    .ownedBy(chats, user_id)
    .filter((chat) => (chat.last_message_created_at ?? '') >= born)
    .flatMap((chat) =>
      readMessages(world, chat).map((message, at, all) => ({ ...message, answer: all[at + 1]?.message })),
    )
    .filter((message) => message.type === 'USER' && isNew(message) && message.message !== DEMO_QUESTION)
    .toSorted(newestBy('created_at'));
  const texts = messages.map(({ message }) => message);
  const general = messages
    .filter(({ message, answer }) => !answer?.startsWith(REPLY_HEADING) && !RECEIVED_MAIL.test(message))
    .map(({ message }) => message);
  const products = world
    .ownedBy(agents, user_id)
    .filter(isNew)
    .map(({ prompt_slots }) => recordOrEmpty(prompt_slots['seller'])['main_products'])
    .findLast((name): name is string => typeof name === 'string' && name !== '');
  return {
    stated: statedGoods(texts) ?? (products ? goodsByName(products) : undefined),
    searched: texts
      .map((text) => (understand(text).meanings[0] === 'buyers' ? findGoodsIn(text) : undefined))
      .find(Boolean),
    about: readStatements(texts, general),
    names: namesStatedIn(texts),
  };
}

/** The user's trade, from the first available source: documents, the user's own words, the seeded company, the last search for buyers. */
export function tradeOf(world: World, user_id: string): Trade {
  const base = baseOf(world, user_id);
  const pages = ownPages(world, user_id);
  const documentedTrade = readTrade(pages) ?? readTrade(attachedPages(world, user_id));
  const said = saidBy(world, user_id);
  const isSeeded = filesOf(world, user_id).some(
    ({ versions }) => Date.parse(versions[0]?.created_at ?? '') < world.data.born,
  );
  const goods = documentedTrade ? undefined : (said.stated ?? (isSeeded ? undefined : said.searched));
  const trade = {
    ...LAMPS,
    ...(documentedTrade ?? (goods || !isSeeded ? readTrade(isSeeded ? [] : pages, goods ?? EXAMPLE) : {})),
  };
  const named = namesFor(world, user_id, trade.goods, said.names);
  const ownGoods = trade.goods.map((one) => withEnglishName(one, named)) as Trade['goods'];
  // Documents know more than chats, apart from the names for signatures.
  const { names, wished, ...about } = said.about;
  const own = documentedTrade ? { ...trade, facts: {} } : { ...trade, ...about };
  const translations = translationsOf(world, user_id);
  const { [SENDER]: contact, [COMPANY]: english } = translations;
  const stated = { ...onlyKnown({ contact, english }), ...names, ...editedFacts(world, user_id) };
  const facts = { ...trade.facts, ...own.facts, ...stated };
  const inEnglish = { goods: ownGoods, englishNames: [...named, ...ownGoods], translations };
  // What he wants one mail to say about his goods is true for all.
  const isAboutGoods = (clause: string) =>
    /^(?:Our|About our|Each product) /.test(claimInEnglish(clause, inEnglish) ?? '');
  return {
    ...own,
    ...inEnglish,
    statements: [...own.statements, ...wished.filter(isAboutGoods)],
    facts,
    isStated: Boolean(documentedTrade ?? said.stated),
    isExample: !documentedTrade && !goods && !isSeeded,
    company: own.company || base?.displayName || '',
    sender: senderOf(world, user_id, facts),
  };
}

function senderOf(world: World, user_id: string, { contact }: CompanyFacts): string {
  if (user_id === ACCOUNTS.complete.user_id) return LAMPS.sender;
  const { nickname } = accountOf(world, user_id);
  const names = [contact ?? '', nickname].map(personInEnglish);
  return names.find((name) => name && !FIRM.test(name)) ?? SALES_TEAM;
}
