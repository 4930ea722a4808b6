import { POINTS_PER_COMPANY, priceOf } from '../../agents/prices';
import { SECOND } from '../../core';
import { inventCompany, inventName, variedName } from '../../prospects/invent';
import { findMarkets, marketOfCountry, MARKETS, type Market } from '../../prospects/markets';
import type { ProspectCompany } from '../../prospects/records';
import type { Goods } from '../../trade/goods';
import { recordsLastYear, sortByImports, tableOf } from './company-facts';
import { askForCountry } from './questions';
import type { AnswerScript, Offer, ScriptInput, Work } from './script';

export interface Search {
  markets: Market[];
  goods: Goods;
  /** What the buyers are called: "进口商". */
  kind: string;
  /** Numbers of employees; any when empty. */
  sizes: readonly string[];
  count: number;
}

const MAX_COUNT = 100;
const DEFAULT_COUNT = 5;
/** The number of companies that a text asks for: "10 家". */
export const countIn = (text: string): number | undefined => {
  const count = Number(/(\d+)\s*家/.exec(text)?.[1] ?? 0);
  return count ? Math.min(count, MAX_COUNT) : undefined;
};
/** What buyers are called. */
export const KIND = /进口商|批发商|经销商|分销商|渠道商|零售商|连锁店|买手店/;

/** The search that the user wants: the settings of an agent, but the country that he names. Without a country, it continues the chat's last list. */
function readSearch({ said, text, trade, agentSearch, list }: ScriptInput): Search {
  const wanted = agentSearch?.goods?.name ?? text;
  const markets = said.map((one) => findMarkets(one)).find(({ length }) => length);
  const listed = new Set(list?.companies.map(({ country_code }) => marketOfCountry(country_code)));
  return {
    markets: agentSearch && !listed.size ? [MARKETS[0]!] : [...listed],
    kind: KIND.exec(text)?.[0] ?? '进口商',
    sizes: [],
    ...agentSearch,
    ...(markets && { markets }),
    goods: trade.goods.find(({ name }) => wanted.includes(name)) ?? agentSearch?.goods ?? trade.goods[0],
    count: said.map(countIn).find(Boolean) ?? agentSearch?.count ?? DEFAULT_COUNT,
  };
}
const placesOf = ({ markets }: Search): string => markets.map(({ name }) => name).join('、');
const titleOf = (search: Search): string => placesOf(search) + search.goods.name + search.kind;

/** When the run of an agent finds its first company, and the time between the following ones. */
const FIRST_AFTER = 4 * SECOND;
const INTERVAL = 2.5 * SECOND;

/** "只要有关键联系人邮箱的" */
const needsEmails = ({ text }: ScriptInput): boolean => text.includes('联系人邮箱');

/** Invents companies that the user does not have yet, as many as he wants and can pay. */
function inventBuyers(input: ScriptInput, listId: number, { markets, count, ...search }: Search) {
  const { user_id, time, agentSearch, list, points = Infinity } = input;
  // Later rounds of a list continue with other numbers, and thereby with other contacts.
  const offset = listId * 5 + (list?.id === listId ? list.companies.length : 0);
  const found = new Map<string, ProspectCompany>();
  const withEmails = needsEmails(input);
  let cost = 0;
  for (let number = 0; found.size < count; number += 1) {
    const market = markets[number % markets.length]!;
    const name = number < count ? inventName(market, offset + number) : variedName(market, number - count);
    if (found.has(name) || input.findCompany(name)) continue;
    const place = offset + found.size;
    const company = inventCompany({
      id: input.newId('company'),
      user_id,
      market,
      // Every fourth number stands for a company without contacts.
      number: withEmails ? place + Math.floor(place / 3) + 1 : place,
      name,
      time,
      chat_card_ids: [listId],
      ...search,
    });
    if (agentSearch?.hasContacts === false && !withEmails) company.key_contact = [];
    if (agentSearch?.hasEmails === false && !withEmails)
      for (const person of company.key_contact) Object.assign(person, { email: '', email_status: 'unknown' });
    const price = agentSearch ? priceOf(company) : POINTS_PER_COMPANY.withoutContacts;
    if (cost + price > points) break;
    cost += price;
    found.set(name, company);
  }
  return { companies: [...found.values()], cost };
}

/** Finds buyers of the user's goods: for a request in the chat, or as the run of an agent. */
export const findBuyers: AnswerScript = (reply, input) => {
  const { list, agentSearch, user_id } = input;
  const search = readSearch(input);
  const { goods, sizes, count } = search;
  if (!search.markets.length) return askForCountry(reply, input);
  const where = placesOf(search);
  const title = titleOf(search);
  const id = list?.title === title ? list.id : input.newId('chat-card');
  const { companies, cost } = inventBuyers(input, id, search);
  const sorted = sortByImports(companies);
  const first = sorted.find(({ key_contact }) => key_contact.length) ?? sorted[0];
  if (!first) {
    reply.endSteps().say('现在的余额不够找一家客户，这次没有开始，也没有消耗小鱼干。充值后再试。');
    return {};
  }

  reply
    .step('理解需求', [
      `目标市场：${where}`,
      `产品：${goods.name}`,
      ...(sizes.length ? [`员工数：${sizes.join('、')}`] : []),
    ])
    .tool(`search_importers ${search.markets.map(({ code }) => code).join(' ')} ${goods.english}`);
  const market = marketOfCountry(first.country_code);
  if (!agentSearch)
    reply
      .step('检索海外买家', ['正在查询近 12 个月的进口记录', `已发现 ${count * 4} 家相关公司`])
      .customs(first.display_name, recordsLastYear({ company: first, market, goods }, input.time));
  reply
    .openList({ id, user_id, title }, { market: where, product: goods.name }, { round: id })
    .note('逐家核对\n');
  for (const [place, company] of companies.entries()) {
    if (agentSearch) reply.until(FIRST_AFTER + place * INTERVAL);
    reply.note(`${company.display_name}\n`).applyOutcome({ companies: [company] });
  }
  reply.note('---\n').closeList({ id, user_id, title }).endSteps().wait(200);

  const withContacts = companies.filter(({ key_contact }) => key_contact.length).length;
  reply
    .say(
      `找到 **${companies.length} 家**${where}${search.kind}，其中 ${withContacts} 家有采购联系人，已放进${agentSearch ? '这个客群' : `右侧的「${title}」`}。按进口票数排在前面的是：

${tableOf(sorted.slice(0, 5))}
${companies.length < count ? `\n这些小鱼干只够找 ${companies.length} 家。\n` : ''}
接下来可以：
1. 对 ${first.display_name} 做背景调查；
2. 让我给它写一封开发信。

这些公司由本地演示虚构，请不要真的联系。`,
    )
    .chargePoints([{ title: '客户挖掘', points: cost }], { items: companies.length });
  return { intent: ['acquisition'], kb_used: false, batch: sorted };
};

function describeSearch(input: ScriptInput): Offer {
  const { points = Infinity, agentSearch } = input;
  const search = readSearch(input);
  const { withContacts, withoutContacts } = POINTS_PER_COMPANY;
  const price = agentSearch && (agentSearch.hasEmails || needsEmails(input)) ? withContacts : withoutContacts;
  const count = Math.max(1, Math.min(search.count, Math.floor(points / price)));
  const action = `找 ${count} 家`;
  const limit = count < search.count ? '（余额只够这些）' : '';
  return { subject: action + titleOf(search) + limit, action, credit: Math.min(points, count * price) };
}

export const buyers: Work = {
  label: '找客户',
  example: '帮我找 5 家德国的进口商',
  words: new RegExp(`(?:找|搜|挖掘|获取).*(?:客户|买家|采购商|下一批|${KIND.source})|新市场|^开工`, 's'),
  usesTrade: true,
  describe: describeSearch,
  script: findBuyers,
};
