import { Refusal } from '../core/answers';
import type { Call } from '../core/call';
import { baseOf, hasKnowledgeBase } from '../knowledge-base/base';

const FOUND = {
  seller: {
    company_name: '澜策照明',
    main_products: 'LED 灯具',
    selling_points: '7 天出样，30 天交货，CE 与 RoHS 齐全',
  },
  icp: {
    countries: '德国,法国,波兰',
    company_types: ['进口商', '批发商'],
    headcount_ranges: ['11-50', '51-200'],
    purchased_products: 'LED 灯具',
  },
};

/** Reads a web site, files or the knowledge base; one without any text finds nothing. */
export function autofill(call: Call) {
  const url = call.text('url');
  const fromKnowledgeBase = call.text('source') === 'knowledge_base';
  if (!url && !fromKnowledgeBase && !call.list('file_keys').length)
    throw new Refusal(400, '请填写网址或上传文件');
  if (url && !/^(https?:\/\/)?[^\s/]+\.[^\s/]+/.test(url)) throw new Refusal(400, '网址无法访问');
  if (fromKnowledgeBase && !hasKnowledgeBase(call.world, call.me))
    return { data: { preferences: {}, fieldSources: {} } };
  const source = url ? 'website' : fromKnowledgeBase ? 'knowledge_base' : 'file';
  const fields = Object.entries(FOUND).flatMap(([section, values]) =>
    Object.keys(values).map((field) => [`${section}.${field}`, source]),
  );
  // Who has a profile reads his company's name as it stands there.
  const company_name = baseOf(call.world, call.me)?.displayName || FOUND.seller.company_name;
  const found = { ...FOUND, seller: { ...FOUND.seller, company_name } };
  const preferences = url ? { ...found, autofill_meta: { source_url: url } } : found;
  return { data: { preferences, fieldSources: Object.fromEntries(fields) } };
}
