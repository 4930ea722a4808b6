import { HttpError, type Call } from '../core';
import { hasKnowledgeBase } from '../knowledge-base/knowledge-base';
import { tradeOf, type Trade } from '../trade/trade';

/** Audience settings derived from a trade. */
const settingsFrom = ({ company, goods: [{ name }], strengths }: Trade) => ({
  seller: { company_name: company, main_products: name, selling_points: strengths },
  icp: {
    countries: '德国,法国,波兰',
    company_types: ['进口商', '批发商'],
    headcount_ranges: ['11-50', '51-200'],
    purchased_products: name,
  },
});

/** Fills an audience form with what is known of the user's trade, whatever the web site or the files say. */
export function autofill(call: Call) {
  const url = call.text('url');
  const fromKnowledgeBase = call.text('source') === 'knowledge_base';
  if (!url && !fromKnowledgeBase && !call.list('file_keys').length)
    throw new HttpError(400, '请填写网址或上传文件');
  if (url && !/^(https?:\/\/)?[^\s/]+\.[^\s/]+/.test(url)) throw new HttpError(400, '网址无法访问');
  const source = url ? 'website' : fromKnowledgeBase ? 'knowledge_base' : 'file';
  const trade = tradeOf(call.world, call.me);
  // There is nothing to fill in without a knowledge base, or when the goods are unknown.
  if (trade.isUnknown || (fromKnowledgeBase && !hasKnowledgeBase(call.world, call.me)))
    return { data: { preferences: {}, fieldSources: {} } };
  const settings = settingsFrom(trade);
  const fields = Object.entries(settings).flatMap(([section, values]) =>
    Object.keys(values).map((field) => [`${section}.${field}`, source]),
  );
  const preferences = url ? { ...settings, autofill_meta: { source_url: url } } : settings;
  return { data: { preferences, fieldSources: Object.fromEntries(fields) } };
}
