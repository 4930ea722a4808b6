import type { KbOverview } from '../api/records';
import type { KbView } from './address';

/** Names and icons of the views and the business documents. */

export const KNOWLEDGE_BASE_ENTRY_META: Record<KbView, { label: string; icon: string }> = {
  overview: { label: '概览', icon: 'grid' },
  wiki: { label: '知识目录', icon: 'book' },
  files: { label: '文件管理', icon: 'folder' },
  deliverables: { label: '业务档案', icon: 'sparkles' },
  builds: { label: '整理记录', icon: 'history' },
  search: { label: '搜索知识片段', icon: 'search' },
};

/** The views of the side navigation; search opens from the page. */
const VIEW_ORDER: readonly KbView[] = ['overview', 'wiki', 'files', 'deliverables', 'builds'];
export const KNOWLEDGE_BASE_VIEW_ITEMS = VIEW_ORDER.map((key) => ({
  key,
  ...KNOWLEDGE_BASE_ENTRY_META[key],
}));
/** The views that have a card in the overview. */
export const KNOWLEDGE_BASE_OVERVIEW_ENTRY_KEYS = ['wiki', 'deliverables', 'search'] as const;

/** The business documents in display order. `KbOverview.deliverables` has their state by `kind`. */
export const DELIVERABLE_META = [
  {
    kind: 'company_profile',
    slug: 'company-profile',
    label: '公司画像',
    icon: 'building',
    summary: '你们是谁、做什么、凭什么。',
    usage: '对外介绍与背景核对',
    howTo: ['作为对外介绍与背调的统一口径', '写开发信前先对齐这份画像'],
  },
  {
    kind: 'ideal_customer_profile',
    slug: 'ideal-customer-profile',
    label: '理想客户画像',
    icon: 'target',
    summary: '什么样的买家最适合你们。',
    usage: '找客户与筛选线索',
    howTo: ['按画像筛选买家类型与目标市场', '作为搜客户与触达的目标口径'],
  },
  {
    kind: 'outreach_strategy',
    slug: 'outreach-strategy',
    label: '客户触达策略',
    icon: 'mail',
    summary: '第一句说什么、怎么跟进。',
    usage: '写开发信与跟进',
    howTo: ['按策略写开发信与跟进内容', '不同买家类型用不同切入点'],
  },
] as const;
export const DEFAULT_DELIVERABLE_SLUG = DELIVERABLE_META[0].slug;

type Deliverables = KbOverview['deliverables'];
/** The state of a business document; undefined until it has been written. */
export const findDeliverable = (deliverables: Deliverables, kind: string) =>
  deliverables?.find((entry) => entry.kind === kind && entry.exists !== false);
/** The number of finished business documents. */
export const countDeliverables = (overview: KbOverview | null | undefined): number =>
  overview?.deliverables?.filter(({ exists }) => exists !== false).length ?? 0;
