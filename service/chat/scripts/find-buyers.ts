import { POINTS_PER_COMPANY } from '../../agents/prices';
import { distinctName, inventCompany, inventName } from '../../prospects/invent';
import { marketOfCountry, marketsIn } from '../../prospects/markets';
import type { ProspectCompany } from '../../prospects/records';
import { goodsIn, goodsOf } from '../../trade/goods';
import { aimOf, bestFirst, importsOfYear, shipments } from './company';
import type { Script } from './script';

/** Names from here on belong to companies that no first search finds. */
const FURTHER = 900;

const MOST = 100;
/** Where nobody says how many. */
const USUAL = 5;
/** How many the user wants, if he says so: each of them costs. */
function wantedIn(text: string): number | undefined {
  const count = Number(/(\d+)\s*(?:家|个(?:客户|买家|进口商|批发商|经销商))/.exec(text)?.[1]);
  return count > 0 ? Math.min(count, MOST) : undefined;
}

/** Finds buyers of a product in a market: working steps, customs records, the list, and the best of it in a table. */
export const findBuyers: Script = (reply, asked) => {
  // "More customers", and "another batch" as it is set up, go into the list that is there.
  const list = /更多|再找一批/.test(asked.text) ? asked.card : undefined;
  // "Ten more" means more of the same, unless other words say otherwise.
  const [like] = asked.listed;
  const aim = aimOf(asked);
  const market =
    like && (list || !marketsIn(asked.text).length) ? marketOfCountry(like.country_code) : aim.market;
  const product = (like && (list || !goodsIn(asked.text)) ? goodsOf(like) : undefined) ?? aim.product;
  const id = list?.id ?? asked.newId('chat-card');
  if (asked.trade.isExample && !goodsIn(asked.text) && !like) {
    reply
      .ready()
      .say(
        '先告诉我你卖什么，再说想去哪个国家，例如“帮我找 5 家德国的不锈钢厨具进口商”。上传一份产品资料到企业档案后，就不用每次都说了。',
      );
    return {};
  }
  const price = POINTS_PER_COMPANY.alone;
  const wanted = asked.count ?? wantedIn(asked.text) ?? USUAL;
  const count = Math.min(wanted, Math.floor((asked.points ?? Infinity) / price));
  if (!count) {
    reply
      .ready()
      .say(
        `每找到一家客户需要 ${price} 小鱼干，现在的余额不够，这次没有开始，也没有消耗。充值后直接告诉我继续。`,
      );
    return {};
  }
  const companies = Array.from({ length: count }, (_, index): ProspectCompany => {
    const number = id * 5 + index;
    // A company that was found before is the same one, in one more list.
    const name = list
      ? distinctName(market, FURTHER + asked.listed.length + index)
      : inventName(market, number);
    const known = asked.find(name);
    if (known) return { ...known, chat_card_ids: [...known.chat_card_ids, id] };
    const { user_id, time } = asked;
    return inventCompany({
      id: asked.newId('company'),
      user_id,
      market,
      product,
      number,
      name,
      time,
      chat_card_ids: [id],
    });
  });
  const sorted = bestFirst(companies);
  const best = sorted.slice(0, 5);
  const [first, second] = best as [ProspectCompany, ProspectCompany?];
  const title = list?.title ?? `${market.name}${product.name}进口商`;

  reply
    .step('理解需求', [
      `目标市场：${market.name}`,
      `产品：${product.name}${product.hsCode && `，税号 ${product.hsCode}`}`,
    ])
    .step('检索海外买家', ['正在查询近 12 个月的进口记录', `已发现 ${count * 4} 家相关公司`])
    .tool(`search_importers ${market.code} ${product.hsCode || product.english}`);
  const records = importsOfYear({ company: first, market, product }, asked.time);
  const half = Math.ceil(records.length / 2);
  reply.customs(first.display_name, records.slice(0, half)).customs(first.display_name, records.slice(half));
  reply
    .step('筛选与去重', ['排除货代与同行', '核对官网与主营品类'])
    .card({ id, user_id: asked.user_id, title }, companies, { market: market.name, product: product.name })
    .step(
      '整理结果',
      [],
      `已核对 **${count}** 家公司，其中 ${companies.filter(reachable).length} 家有可联系的采购负责人。`,
    )
    .ready()
    .wait(200);

  const rows = best.map(
    (company) =>
      `| ${company.display_name} | ${company.location.split(',')[0]} | ${shipments(company)} 票 | ${company.key_contact[0]?.title ?? '待挖掘'} |`,
  );
  reply.say(`找到 **${count} 家**近一年仍在从中国进口${product.name}的${market.name}公司，已放进右侧的「${title}」。按进口频率排在前面的是：

| 公司 | 城市 | 近一年进口 | 联系人 |
| --- | --- | --- | --- |
${rows.join('\n')}

**建议先联系 ${first.display_name}**，它每月都有到港记录，供应商在近半年里换过一次，说明正在比较新的货源。${second ? `${second.display_name} 的单票数量更大，但合作工厂比较固定，适合用新款或更短的交期切入。` : ''}

接下来可以：
1. 对前两家做背景调查，确认规模和付款风险；
2. 让我按它们的采购品类各写一封开发信。`);
  reply.charge([{ title: '客户挖掘', points: count * price }], { items: count });
  return {
    intent: ['acquisition'],
    kb_used: false,
    batch: sorted.map(({ id: company, display_name }) => ({ id: company, display_name })),
  };
};

const reachable = (company: ProspectCompany) => company.key_contact.length > 0;
