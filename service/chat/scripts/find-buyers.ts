import { POINTS_PER_COMPANY } from '../../agents/prices';
import { countOf } from '../../edit-requests/read-request';
import { sizesIn } from '../../prospects/company-sizes';
import { inventCompany, inventName, variedName } from '../../prospects/invent';
import { marketOfCountry, findMarkets, MARKETS, type Market } from '../../prospects/markets';
import type { CustomsRecord, ProspectCompany } from '../../prospects/records';
import { findGoodsIn } from '../../trade/find-goods';
import { goodsOf, type Product } from '../../trade/goods';
import { sortByImports, recordsLastYear, importsLastYear } from './company';
import type { AnswerScript, ScriptInput } from './script';

const MAX_COUNT = 100;
const DEFAULT_COUNT = 5;

interface Search {
  /** The id of the list to which the companies belong. */
  list: number;
  market: Market;
  product: Product;
  /** Numbers of employees; any when empty. */
  sizes: readonly string[];
  count: number;
}
/** Only companies that the user does not have yet, since each is paid for. */
function inventBuyers(input: ScriptInput, { list, count, market, ...search }: Search) {
  const { user_id, time } = input;
  // Later rounds of a list continue with other numbers, and thereby with other contacts.
  const first = list * 5 + input.companies.filter(({ chat_card_ids }) => chat_card_ids.includes(list)).length;
  const names = new Set<string>();
  const addNew = (name: string) => names.size < count && !input.findCompany(name) && names.add(name);
  for (let index = 0; index < count; index += 1) addNew(inventName(market, first + index));
  for (let number = 0; names.size < count; number += 1) addNew(variedName(market, number));
  return [...names].map((name, index) =>
    inventCompany({
      id: input.newId('company'),
      user_id,
      market,
      number: first + index,
      name,
      time,
      chat_card_ids: [list],
      ...search,
    }),
  );
}

/** Why to write to a company first, and whom to write to. `records` are its imports, newest first. */
function recommend(company: ProspectCompany, records: readonly CustomsRecord[]): string {
  const current = records[0]?.exporter;
  const previous = records.find(({ exporter }) => exporter !== current)?.exporter;
  const facts = `近一年从中国进口 ${records.length} 票${previous ? `，最近的供应商从 ${previous} 换成了 ${current}` : ''}`;
  const [person] = company.key_contact;
  return person
    ? `**建议先联系 ${company.display_name}** 的 ${person.name}（${person.title}）：这家公司${facts}。`
    : `**${company.display_name}** ${facts}，但还没有采购联系人，可以先让我挖掘。`;
}

/**
 * Finds buyers of a product in a market: working steps, customs records, the list, and a table of the best.
 */
export const findBuyers: AnswerScript = (reply, input) => {
  const { text, trade } = input;
  const [named] = findMarkets(text);
  const goods = findGoodsIn(text);
  const sizes = sizesIn(text);
  const [example] = input.companies;
  if (trade.isExample && !goods && !example) {
    reply
      .endSteps()
      .say(
        '先告诉我你卖什么，再说想去哪个国家，例如“帮我找 5 家德国的不锈钢厨具进口商”。上传一份产品资料到企业档案后，就不用每次都说了。',
      );
    return {};
  }
  // A request that names nothing new continues the previous list; others take from it what they omit.
  const previous = named || goods || sizes.length ? undefined : input.card;
  const market =
    named ?? (example ? marketOfCountry(example.country_code) : (trade.markets[0] ?? MARKETS[0]!));
  const product = goods ?? (example && goodsOf(example)) ?? trade.goods[0];
  const price = POINTS_PER_COMPANY.alone;
  const requested = input.count ?? Math.min(countOf(text, '家|个(?!月)') || DEFAULT_COUNT, MAX_COUNT);
  const count = Math.min(requested, Math.floor((input.points ?? Infinity) / price));
  if (!count) {
    reply
      .endSteps()
      .say(
        `每找到一家客户需要 ${price} 小鱼干，现在的余额不够，这次没有开始，也没有消耗。充值后直接告诉我继续。`,
      );
    return {};
  }
  const id = previous?.id ?? input.newId('chat-card');
  const companies = inventBuyers(input, { list: id, market, product, sizes, count });
  const sorted = sortByImports(companies);
  const topCompanies = sorted.slice(0, 5);
  const first = (sorted.find(hasContact) ?? sorted[0]) as ProspectCompany;
  const second = sorted.find((company) => company !== first && hasContact(company));
  const title = previous?.title ?? `${market.name}${product.name}进口商`;

  reply
    .step('理解需求', [
      `目标市场：${market.name}`,
      `产品：${product.name}${product.hsCode && `，税号 ${product.hsCode}`}`,
      ...(sizes.length ? [`员工数：${sizes.join('、')}`] : []),
    ])
    .step('检索海外买家', ['正在查询近 12 个月的进口记录', `已发现 ${count * 4} 家相关公司`])
    .tool(`search_importers ${market.code} ${product.hsCode || product.english}`);
  const records = recordsLastYear({ company: first, market, product }, input.time);
  const half = Math.ceil(records.length / 2);
  reply.customs(first.display_name, records.slice(0, half)).customs(first.display_name, records.slice(half));
  reply
    .step('筛选与去重', ['排除货代与同行', '核对官网与主营品类'])
    .card({ id, user_id: input.user_id, title }, companies, { market: market.name, product: product.name })
    .step(
      '整理结果',
      [],
      `已核对 **${count}** 家公司，其中 ${companies.filter(hasContact).length} 家有可联系的采购负责人。`,
    )
    .endSteps()
    .wait(200);

  const rows = topCompanies.map(
    (company) =>
      `| ${company.display_name} | ${company.location.split(',')[0]} | ${importsLastYear(company)} 票 | ${company.key_contact[0]?.title ?? '待挖掘'} |`,
  );
  reply.say(`找到 **${count} 家**近一年仍在从中国进口${product.name}的${market.name}公司，已放进右侧的「${title}」。按进口票数排在前面的是：

| 公司 | 城市 | 近一年进口 | 联系人 |
| --- | --- | --- | --- |
${rows.join('\n')}

${recommend(first, records)}${second ? `${second.display_name} 同期有 ${importsLastYear(second)} 票，可以作为第二家。` : ''}${count < requested ? `\n\n你要了 ${requested} 家，余额只够 ${count} 家。` : ''}

接下来可以：
1. 对 ${first.display_name} 做背景调查，确认规模和付款风险；
2. 让我给它写一封开发信。${/每天|每周|每月|定期/.test(text) ? '\n\n这次只找了一批。要按时自动找，请在「智能体」里新建一个客群并打开定时。' : ''}`);
  reply.chargePoints([{ title: '客户挖掘', points: count * price }], { items: count });
  return {
    intent: ['acquisition'],
    kb_used: false,
    batch: sorted.map(({ id: company, display_name }) => ({ id: company, display_name })),
  };
};

const hasContact = (company: ProspectCompany) => company.key_contact.length > 0;
