import type { KbOverview } from '../api/records';
import { isAssetRef } from '../markdown/references';
import type { KbRoute } from '../view/address';
import { DELIVERABLE_META, findDeliverable } from '../view/entries';

type DeliverableKind = (typeof DELIVERABLE_META)[number]['kind'];
/**
 * What is being edited: the whole wiki, or one business document. The service calls it the role of its editing assistant, which has
 * a conversation for each.
 */
export type EditRole = 'wiki' | DeliverableKind;

interface EditRoleTexts {
  title: string;
  scope: string;
  examples: readonly string[];
}
const DOCUMENT_SCOPE = '这个对话只修改这份档案；另外两份档案不受影响。';
export const EDIT_ROLE_META: Record<EditRole, EditRoleTexts> = {
  wiki: {
    title: '修改知识库',
    scope: '这个对话可以修改整个知识库；引用只会带上你选中的那段内容。',
    examples: ['把这一页的简介改成两段。', '把第二章改成三句话。', '在「产品与产能」下面补一段客户案例。'],
  },
  company_profile: {
    title: '修改公司画像',
    scope: DOCUMENT_SCOPE,
    examples: ['把「30 秒版」压到三句话。', '补充认证与产能的具体数字。', '把「可验证事实」整理成一张表。'],
  },
  ideal_customer_profile: {
    title: '修改理想客户画像',
    scope: DOCUMENT_SCOPE,
    examples: ['把目标市场收窄到德国。', '重写「谁最可能买」这一段。', '补一条采购信号。'],
  },
  outreach_strategy: {
    title: '修改客户触达策略',
    scope: DOCUMENT_SCOPE,
    examples: ['把三个开场角度改成两个。', '补一条常见异议的回应。', '调整跟进节奏。'],
  },
};

/** A page that can be edited. */
export interface EditRoleTarget {
  role: EditRole;
  /** "/wiki/….md" or "/deliverables/….md". */
  pagePath: string;
  pageLabel: string;
}

/** Whether the role's conversation changes this page. */
export function isPageOf(role: EditRole, path: string): boolean {
  const slug = DELIVERABLE_META.find(({ kind }) => kind === role)?.slug;
  return slug ? path === `/deliverables/${slug}.md` : path.startsWith('/wiki/');
}

/** The service's path of a page of the wiki. */
const apiWikiPath = (path: string): string =>
  `/wiki/${path.replace(/^\/wiki\//, '').replace(/\.md$/, '')}.md`;

/**
 * The page that the address opens for editing, with its role; null if it opens no text that can be edited. A document has a text
 * once it is written.
 */
export function roleOfRoute(
  { pagePath, deliverableSlug }: Pick<KbRoute, 'pagePath' | 'deliverableSlug'>,
  { deliverables }: Pick<KbOverview, 'deliverables'>,
): EditRoleTarget | null {
  // Stored images open like pages.
  if (pagePath && !isAssetRef(pagePath)) {
    return { role: 'wiki', pagePath: apiWikiPath(pagePath), pageLabel: pagePath };
  }
  const document = DELIVERABLE_META.find(({ slug }) => slug === deliverableSlug);
  if (!document || !findDeliverable(deliverables, document.kind)) return null;
  const { kind, slug, label } = document;
  return { role: kind, pagePath: `/deliverables/${slug}.md`, pageLabel: label };
}

/** "常见问题 · 修改知识库", or only the role's title if it contains the page's name. */
export function headerLineOf({ role, pageLabel }: EditRoleTarget): string {
  const { title } = EDIT_ROLE_META[role];
  const lastPart = pageLabel.split('/').findLast((part) => part.trim()) ?? '';
  const name = lastPart.trim().replace(/\.md$/i, '');
  return title.includes(name) ? title : `${name} · ${title}`;
}
