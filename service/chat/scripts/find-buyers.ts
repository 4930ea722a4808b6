import { POINTS_PER_COMPANY } from '../../agents/prices';
import { sizesIn } from '../../prospects/company-sizes';
import { distinctName, inventCompany, inventName } from '../../prospects/invent';
import { marketOfCountry, findMarkets, type Market } from '../../prospects/markets';
import type { CustomsRecord, ProspectCompany } from '../../prospects/records';
import { findGoodsIn } from '../../trade/find-goods';
import { goodsOf, type Product } from '../../trade/goods';
import { marketAndGoods, sortByImports, recordsLastYear, importsLastYear } from './company';
import type { AnswerScript, ScriptInput } from './script';

/** Names of companies added to an existing list start at this index, so that no first search returns them. */
const EXTENSION_OFFSET = 900;

const MAX_COUNT = 100;
const DEFAULT_COUNT = 5;
/** The number of buyers that the text requests. */
function countIn(text: string): number | undefined {
  const count = Number(/(\d+)\s*(?:家|个(?:客户|买家|进口商|批发商|经销商))/.exec(text)?.[1]);
  return count > 0 ? Math.min(count, MAX_COUNT) : undefined;
}

interface Search {
  /** The id of the list to which the companies belong. */
  list: number;
  /** Whether the list already has companies. */
  isExtension: boolean;
  market: Market;
  product: Product;
  /** Numbers of employees; any when empty. */
  sizes: readonly string[];
  count: number;
}
function inventBuyers(input: ScriptInput, { list, isExtension, market, product, sizes, count }: Search) {
  const { user_id, time } = input;
  const isOtherSize = (name: string) =>
    sizes.length > 0 && !sizes.includes(input.findCompany(name)?.employees ?? sizes[0]!);
  let further = EXTENSION_OFFSET + input.companies.length;
  const nextName = () => distinctName(market, further++);
  return Array.from({ length: count }, (_, index): ProspectCompany => {
    const number = list * 5 + index;
    let name = isExtension ? nextName() : inventName(market, number);
    while (isOtherSize(name)) name = nextName();
    // A company that the user already has is reused and added to this list.
    const existing = input.findCompany(name);
    if (existing) return { ...existing, chat_card_ids: [...existing.chat_card_ids, list] };
    const id = input.newId('company');
    return inventCompany({ id, user_id, market, product, number, name, sizes, time, chat_card_ids: [list] });
  });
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
  // Requests for more customers extend the existing list.
  const list = /更多|再找一批/.test(input.text) ? input.card : undefined;
  // A request without market or goods takes them from the previous list.
  const [example] = input.companies;
  const request = marketAndGoods(input);
  const market =
    example && (list || !findMarkets(input.text).length)
      ? marketOfCountry(example.country_code)
      : request.market;
  const product =
    (example && (list || !findGoodsIn(input.text)) ? goodsOf(example) : undefined) ?? request.product;
  const id = list?.id ?? input.newId('chat-card');
  if (input.trade.isExample && !findGoodsIn(input.text) && !example) {
    reply
      .endSteps()
      .say(
        '先告诉我你卖什么，再说想去哪个国家，例如“帮我找 5 家德国的不锈钢厨具进口商”。上传一份产品资料到企业档案后，就不用每次都说了。',
      );
    return {};
  }
  const price = POINTS_PER_COMPANY.alone;
  const requested = input.count ?? countIn(input.text) ?? DEFAULT_COUNT;
  const count = Math.min(requested, Math.floor((input.points ?? Infinity) / price));
  if (!count) {
    reply
      .endSteps()
      .say(
        `每找到一家客户需要 ${price} 小鱼干，现在的余额不够，这次没有开始，也没有消耗。充值后直接告诉我继续。`,
      );
    return {};
  }
  const sizes = sizesIn(input.text);
  const companies = inventBuyers(input, {
    list: id,
    isExtension: list !== undefined,
    market,
    product,
    sizes,
    count,
  });
  const sorted = sortByImports(companies);
  const topCompanies = sorted.slice(0, 5);
  const first = (sorted.find(hasContact) ?? sorted[0]) as ProspectCompany;
  const second = sorted.find((company) => company !== first && hasContact(company));
  const title = list?.title ?? `${market.name}${product.name}进口商`;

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
2. 让我给它写一封开发信。${/每天|每周|每月|定期/.test(input.text) ? '\n\n这次只找了一批。要按时自动找，请在「智能体」里新建一个客群并打开定时。' : ''}`);
  reply.chargePoints([{ title: '客户挖掘', points: count * price }], { items: count });
  return {
    intent: ['acquisition'],
    kb_used: false,
    batch: sorted.map(({ id: company, display_name }) => ({ id: company, display_name })),
  };
};

const hasContact = (company: ProspectCompany) => company.key_contact.length > 0;
