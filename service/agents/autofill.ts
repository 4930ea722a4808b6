import { HttpError, type Call } from '../core';
import { hasKnowledgeBase } from '../knowledge-base/knowledge-base';
import { fileNameOf } from '../knowledge-base/write-changes';
import { findMarkets } from '../prospects/markets';
import { isSeededTrade, type Trade } from '../trade/example';
import { uploadedPage } from '../trade/uploaded-page';
import { readTrade } from '../trade/read-trade';
import { strengthsText } from '../trade/sentences';
import { tradeOf } from '../trade/trade';

/** Audience settings derived from a trade. */
const settingsFrom = (trade: Trade) => ({
  seller: {
    company_name: trade.company,
    main_products: mainProducts(trade),
    selling_points: strengthsText(trade),
  },
  icp: {
    countries: (trade.markets.length && !isSeededTrade(trade)
      ? trade.markets
      : findMarkets('德国、法国、波兰')
    )
      .slice(0, 3)
      .map(({ name }) => name)
      .join(','),
    company_types: ['进口商', '批发商'],
    headcount_ranges: ['11-50', '51-200'],
    purchased_products: mainProducts(trade),
  },
});
const mainProducts = (trade: Trade): string => (isSeededTrade(trade) ? 'LED 灯具' : trade.goods[0].name);

/** The trade described in the selected files, merged over the user's own. */
function tradeFromFiles(call: Call): Trade {
  const own = tradeOf(call.world, call.me);
  const pages = call.list('file_keys').flatMap((key) => uploadedPage(call.world, key, fileNameOf(key)));
  const tradeInFiles = readTrade(pages);
  return tradeInFiles ? { ...own, ...tradeInFiles, isExample: false } : own;
}

/** Fills an audience form from a web site, files or the knowledge base. Sources without usable text yield no values. */
export function autofill(call: Call) {
  const url = call.text('url');
  const fromKnowledgeBase = call.text('source') === 'knowledge_base';
  if (!url && !fromKnowledgeBase && !call.list('file_keys').length)
    throw new HttpError(400, '请填写网址或上传文件');
  if (url && !/^(https?:\/\/)?[^\s/]+\.[^\s/]+/.test(url)) throw new HttpError(400, '网址无法访问');
  const source = url ? 'website' : fromKnowledgeBase ? 'knowledge_base' : 'file';
  const trade = tradeFromFiles(call);
  // There is nothing to fill in without a knowledge base, or when the goods are unknown.
  if (trade.isExample || (fromKnowledgeBase && !hasKnowledgeBase(call.world, call.me)))
    return { data: { preferences: {}, fieldSources: {} } };
  const settings = settingsFrom(trade);
  const fields = Object.entries(settings).flatMap(([section, values]) =>
    Object.keys(values).map((field) => [`${section}.${field}`, source]),
  );
  const preferences = url ? { ...settings, autofill_meta: { source_url: url } } : settings;
  return { data: { preferences, fieldSources: Object.fromEntries(fields) } };
}
