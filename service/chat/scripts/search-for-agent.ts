import { priceOf } from '../../agents/prices';
import { SECOND } from '../../core/clock';
import { inventCompany, variedName } from '../../prospects/invent';
import type { Market } from '../../prospects/markets';
import type { Product } from '../../trade/goods';
import type { ProspectCompany } from '../../prospects/records';
import type { AnswerScript } from './script';

interface AgentSearch {
  markets: Market[];
  product: Product;
  /** Numbers of employees; any when empty. */
  sizes: readonly string[];
  count: number;
  hasContacts: boolean;
  /** Points that may be spent. */
  points: number;
}

/** Companies with neighbouring numbers share contacts, so numbers are skipped. */
const NUMBER_STEP = 3;
/** Time of the first company, and between the following ones. */
const FIRST_AFTER = 4 * SECOND;
const INTERVAL = 2.5 * SECOND;

/**
 * The search of an agent: only companies that the user does not have yet, each stored as soon as it is named.
 */
export const searchForAgent =
  ({ markets, product, sizes, count, hasContacts, points }: AgentSearch): AnswerScript =>
  (reply, input) => {
    const id = input.newId('chat-card');
    const found: ProspectCompany[] = [];
    let number = 0;
    let cost = 0;
    while (found.length < count) {
      const market = markets[found.length % markets.length] as Market;
      let name = '';
      do name = variedName(market, (number += NUMBER_STEP));
      while (input.findCompany(name));
      const { user_id, time } = input;
      const company = inventCompany({
        id: input.newId('company'),
        user_id,
        market,
        product,
        number,
        name,
        time,
        sizes,
        chat_card_ids: [id],
      });
      if (!hasContacts) company.key_contact = [];
      if (cost + priceOf(company) > points) break;
      cost += priceOf(company);
      found.push(company);
    }

    const where = markets.map(({ name }) => name).join('、');
    const card = { id, user_id: input.user_id, title: `${where}${product.name}客户` };
    reply
      .step('读取客群条件', [
        `目标市场：${where}`,
        `产品：${product.name}`,
        ...(sizes.length ? [`员工数：${sizes.join('、')}`] : []),
      ])
      .openList(card, { market: where, product: product.name }, { round: id })
      .note('逐家核对\n');
    for (const [place, company] of found.entries())
      reply
        .until(FIRST_AFTER + place * INTERVAL)
        .note(`${company.display_name}\n`)
        .send({ type: 'i', mid: reply.mid, v: '' }, { companies: [company] });
    const withContacts = found.filter(({ key_contact }) => key_contact.length).length;
    const end = found.length < count ? '小鱼干不足，本次已提前结束。' : '';
    reply
      .note('---\n')
      .closeList(card)
      .endSteps()
      .wait(200)
      .say(
        `本次找到 **${found.length} 家**新客户，其中 ${withContacts} 家有可联系的采购负责人，都已放进这个客群。${end}`,
      )
      .chargePoints([{ title: '客户挖掘', points: cost }], { items: found.length });
    return {
      intent: ['acquisition'],
      kb_used: false,
      batch: found.map(({ id: company, display_name }) => ({ id: company, display_name })),
    };
  };
