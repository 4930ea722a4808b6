import type { KbView } from './address';

/** How the views and the business documents are named. */

export const KNOWLEDGE_BASE_ENTRY_META: Record<KbView, { label: string; icon: string }> = {
  overview: { label: '概览', icon: 'grid' },
  wiki: { label: '知识目录', icon: 'book' },
  files: { label: '文件管理', icon: 'folder' },
  deliverables: { label: '业务档案', icon: 'sparkles' },
  builds: { label: '整理记录', icon: 'history' },
  search: { label: '搜索知识片段', icon: 'search' },
};

/** In the side navigation; search is reached from the page. */
export const VIEW_ORDER: readonly KbView[] = ['overview', 'wiki', 'files', 'deliverables', 'builds'];
export const KNOWLEDGE_BASE_VIEW_ITEMS = VIEW_ORDER.map((key) => ({
  key,
  ...KNOWLEDGE_BASE_ENTRY_META[key],
}));
/** The cards of the overview. */
export const KNOWLEDGE_BASE_OVERVIEW_ENTRY_KEYS = ['wiki', 'deliverables', 'search'] as const;

export const KNOWLEDGE_BASE_DELIVERABLE_TABS = [
  { slug: 'company-profile', label: '公司画像', icon: 'building' },
  { slug: 'ideal-customer-profile', label: '理想客户画像', icon: 'target' },
  { slug: 'outreach-strategy', label: '客户触达策略', icon: 'mail' },
] as const;
export const DEFAULT_DELIVERABLE_SLUG = KNOWLEDGE_BASE_DELIVERABLE_TABS[0].slug;
