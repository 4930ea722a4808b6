import { POINTS_PER_COMPANY, priceOf } from '../../agents/prices';
import { SECOND } from '../../core';
import { ASK_FOR_NAMES, missingInSignature } from '../../outreach/texts/facts';
import { inventCompany, inventName, variedName } from '../../prospects/invent';
import { marketOfCountry, type Market } from '../../prospects/markets';
import type { ProspectCompany } from '../../prospects/records';
import { sortByImports, recordsLastYear } from './company';
import { startWith, tableOf } from './describe-list';
import type { AnswerScript, ScriptInput } from './script';
import { askForDetails } from './questions';
import { ASK_FOR_GOODS, readSearch, type Search } from './search';

/** When the run of an agent finds its first company, and the time between the following ones. */
const FIRST_AFTER = 4 * SECOND;
const INTERVAL = 2.5 * SECOND;

/** Invents companies that the user does not have yet, as many as he wants and can pay. */
function inventBuyers(
  input: ScriptInput,
  listId: number,
  { markets, count, isReachable, ...search }: Search,
) {
  const { user_id, time, agentSearch, points = Infinity } = input;
  // Later rounds of a list continue with other numbers, and thereby with other contacts.
  let offset =
    listId * 5 + input.companies.filter(({ chat_card_ids }) => chat_card_ids.includes(listId)).length;
  const found = new Map<string, ProspectCompany>();
  let cost = 0;
  for (let number = 0; found.size < count; number += 1) {
    const market = markets[number % markets.length] as Market;
    const name = number < count ? inventName(market, offset + number) : variedName(market, number - count);
    if (found.has(name) || input.findCompany(name)) continue;
    const company = inventCompany({
      id: input.newId('company'),
      user_id,
      market,
      number: offset + found.size,
      name,
      time,
      chat_card_ids: [listId],
      ...search,
    });
    if (isReachable && !company.key_contact.length) {
      offset += 1;
      continue;
    }
    if (agentSearch?.hasContacts === false) company.key_contact = [];
    if (agentSearch?.hasEmails === false)
      for (const person of company.key_contact) Object.assign(person, { email: '', email_status: 'unknown' });
    const price = agentSearch ? priceOf(company) : POINTS_PER_COMPANY.withoutContacts;
    if (cost + price > points) break;
    cost += price;
    found.set(name, company);
  }
  return { companies: [...found.values()], cost };
}

const hasContact = (company: ProspectCompany) => company.key_contact.length > 0;

/** Finds buyers of a product: for a request in the chat, or as the run of an agent. */
export const findBuyers: AnswerScript = (reply, input) => {
  const { text, lastList, agentSearch, user_id } = input;
  const search = readSearch(input);
  if (!search) {
    reply.endSteps().say(ASK_FOR_GOODS);
    return {};
  }
  const { markets, product, kind, buyers, sizes, count } = search;
  if (!markets.length) return askForDetails(reply, input);
  const where = markets.map(({ name }) => name).join('、');
  const title = `${where}${buyers}`;
  const id = lastList?.title === title ? lastList.id : input.newId('chat-card');
  const { companies, cost } = inventBuyers(input, id, search);
  const sorted = sortByImports(companies);
  const first = sorted.find(hasContact) ?? sorted[0];
  if (!first) {
    reply.endSteps().say('现在的余额不够找一家客户，这次没有开始，也没有消耗小鱼干。充值后直接告诉我继续。');
    return {};
  }

  reply
    .step('理解需求', [
      `目标市场：${where}`,
      `产品：${product.name}${product.hsCode && `，税号 ${product.hsCode}`}`,
      ...(sizes.length ? [`员工数：${sizes.join('、')}`] : []),
    ])
    .tool(
      `search_importers ${markets.map(({ code }) => code).join(' ')} ${product.hsCode || product.english}`,
    );
  const market = marketOfCountry(first.country_code);
  if (!agentSearch)
    reply
      .step('检索海外买家', ['正在查询近 12 个月的进口记录', `已发现 ${count * 4} 家相关公司`])
      .customs(first.display_name, recordsLastYear({ company: first, market, product }, input.time));
  reply
    .openList({ id, user_id, title }, { market: where, product: product.name }, { round: id })
    .note('逐家核对\n');
  for (const [place, company] of companies.entries()) {
    if (agentSearch) reply.until(FIRST_AFTER + place * INTERVAL);
    reply.note(`${company.display_name}\n`).applyOutcome({ companies: [company] });
  }
  const withContacts = companies.filter(hasContact).length;
  reply.note('---\n').closeList({ id, user_id, title }).endSteps().wait(200);

  reply
    .say(`找到 **${companies.length} 家**近一年仍在从中国进口${product.name}的${where}${kind}，其中 ${withContacts} 家有可联系的采购负责人，已放进${agentSearch ? '这个客群' : `右侧的「${title}」`}。按进口票数排在前面的是：

${tableOf(sorted.slice(0, 5))}

${startWith(first, '')}${companies.length < count ? `\n\n余额只够找 ${companies.length} 家。` : ''}

接下来可以：
1. 对 ${first.display_name} 做背景调查，确认规模和付款风险；
2. 让我给它写一封开发信。

${missingInSignature(input.trade).length ? ASK_FOR_NAMES : ''}${/(?:每天|每周|每月|定期).{0,4}(?:找|推|发|来)/.test(text) ? '\n\n这次只找了一批。要按时自动找，请在「智能体」里新建一个客群并打开定时。' : ''}`)
    .chargePoints([{ title: '客户挖掘', points: cost }], { items: companies.length });
  return { intent: ['acquisition'], kb_used: false, batch: sorted };
};
