import { recordOrEmpty, type World } from '../../core';
import type { AgentRecord } from '../../agents/records';
import type { ProspectCompany } from '../../prospects/records';
import { englishBeside, storeEnglishName } from '../../trade/english-names';
import { englishName, UNNAMED } from '../../trade/goods';
import { offerTo } from '../../trade/offer';
import { tradeOf } from '../../trade/trade';
import { templatesOf } from '../config/template';
import { lacksSignature } from '../pool/sender';

const UNKNOWN_GOODS = '还不知道你卖什么。请先把产品资料放进企业档案，或在对话里说一句“我们做……”。';

const UNSIGNED =
  '邮件署名要写你和公司的英文名。请写在“邮件签名”里，或在对话里说一句“署名用 Lily Chen，公司英文名是 Bright Harbor Co., Ltd.”，再试一次。';

/**
 * What the assistant must ask before it can write to these companies: the names for the signature, the user's goods, or their
 * English name. This one stands in the assistant's target profile and is then stored for all mails. Undefined if nothing is missing.
 */
export function missingName(
  world: World,
  agent: Pick<AgentRecord, 'user_id' | 'prompt_slots'>,
  companies: readonly ProspectCompany[],
): string | undefined {
  const { user_id, prompt_slots } = agent;
  const trade = tradeOf(world, user_id);
  if (!companies.length) return undefined;
  if (lacksSignature(agent, trade)) return UNSIGNED;
  if (templatesOf(agent).length) return undefined;
  const { target_profile_description } = recordOrEmpty(prompt_slots['prospect']);
  const offered = companies.map((company) => offerTo(company, trade).product);
  for (const goods of new Map(offered.map((one) => [one.name, one])).values()) {
    if (trade.isExample && goods === trade.goods[0]) return UNKNOWN_GOODS;
    if (englishName(goods, trade.englishNames) !== UNNAMED) continue;
    // The client shows no texts with long numbers.
    const name = goods.name.replaceAll(/\d{3,}\s*/g, '');
    const english = englishBeside(name, String(target_profile_description));
    if (!english) return `邮件里要写“${name}”的英文。请在目标画像里写成“${name}（英文名）”，再试一次。`;
    storeEnglishName(world, user_id, goods.name, english);
  }
  return undefined;
}
