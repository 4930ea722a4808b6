/*
 * Turns revision records into the labels, tones, titles and link targets that a history view
 * shows. Most helpers first ask whether an item is a versioned file and whether it is a tombstone,
 * since only a living versioned file has something to open. The target found from `href` also
 * helps to choose a title when the item has no name. The functions are pure and answer missing
 * fields with null, an empty text or a generic label instead of throwing.
 */
import { formatUtcToLocal } from '@/platform/time';
import { queryOf } from '@/routing/web-path';
import type { KbRevision, KbRevisionItem } from '../api/records';
import type { KbTone } from '../kit';
import { knowledgeBaseRouteFromLocation } from '../view/address';

/** Texts for revisions and their files. */

export const KIND_LABELS: Record<string, string> = {
  build: '整理企业档案',
  file_update: '修改文件',
  file_delete: '删除文件',
  file_restore: '恢复单个文件',
  kb_restore: '恢复企业档案',
  baseline: '建立版本基线',
  supplement: '补充档案',
  upload: '上传资料',
  add_site: '新增来源站点',
  rebuild: '重新整理',
};
const ACTION_LABELS: Record<string, string> = {
  create: '新增',
  update: '修改',
  delete: '删除',
  rename: '移动',
  restore: '回退',
};
/**
 * The tombstone flag outranks `changeType`. A type without a label is shown as it came, and a
 * missing one gives an empty text.
 */
export const itemActionLabel = ({ isTombstone, changeType }: KbRevisionItem): string =>
  isTombstone ? '已删除' : (ACTION_LABELS[changeType ?? ''] ?? changeType ?? '');

/**
 * Moves and unknown change types end up as neutral.
 */
export function itemActionTone({ isTombstone, changeType }: KbRevisionItem): KbTone {
  if (isTombstone || changeType === 'delete') return 'danger';
  if (changeType === 'create') return 'success';
  return changeType === 'restore' || changeType === 'update' ? 'brand' : 'neutral';
}

const isVersioned = ({ resourceType }: KbRevisionItem): boolean => resourceType === 'versioned_file';
/**
 * Items of other resource types are left out, and a revision without `items` gives an empty list.
 */
export const visibleRevisionItems = ({ items }: KbRevision): KbRevisionItem[] =>
  items?.filter(isVersioned) ?? [];

type RevisionTarget = { kind: 'page'; path: string } | { kind: 'deliverable'; slug: string };
/** The page or document of a changed file; null if it is deleted or has none. */
export function revisionItemTarget(item: KbRevisionItem): RevisionTarget | null {
  // `href` can be an absolute address.
  const href = item.href?.trim().replace(/^.*?(?=\/knowledge-base\/)/, '');
  if (!href || !isVersioned(item) || item.isTombstone) return null;
  // The query is read from the part before "#", so a fragment can't become part of the last
  // parameter. An address that matches no route gives `{}` and thus null below.
  const { pagePath, deliverableSlug } =
    knowledgeBaseRouteFromLocation(href, queryOf(href.split('#', 1)[0] ?? '')) ?? {};
  // Only paths under /wiki/ count as pages: `?path=%2Fsrc%2Fa` decodes to /src/a and has no
  // target.
  if (pagePath?.startsWith('/wiki/')) return { kind: 'page', path: pagePath };
  return deliverableSlug ? { kind: 'deliverable', slug: deliverableSlug } : null;
}

export function revisionItemTitle(item: KbRevisionItem): string {
  const name = item.displayName?.trim();
  if (name) return name;
  const kind = revisionItemTarget(item)?.kind;
  // A deleted item has no target, so `path` alone decides its title.
  if (item.path.startsWith('/wiki/') || kind === 'page') return '未命名页面';
  return item.path.startsWith('/deliverables/') || kind === 'deliverable' ? '未命名交付物' : '未命名文件';
}
export const revisionItemKind = (path: string): string =>
  path.startsWith('/deliverables/') ? '交付物' : 'Wiki 页面';

/** "v3 → v4", or only the version that there is. */
export function revisionVersionText(item: KbRevisionItem): string {
  const { versionNo, beforeVersionNo, isTombstone } = item;
  if (!isVersioned(item) || typeof versionNo !== 'number') return '';
  // The arrow needs two different numbers: 3 and 4 give "v3 → v4", while 4 and 4 give "v4". A
  // tombstone shows just its own version.
  const hasBefore = typeof beforeVersionNo === 'number' && beforeVersionNo !== versionNo && !isTombstone;
  return `${hasBefore ? `v${beforeVersionNo} → ` : ''}v${versionNo}`;
}

/**
 * Without the `g` flag, `test` keeps no position between calls, so the shared pattern can be
 * reused.
 */
const INTERNAL_PATH = /\/(?:wiki|deliverables|raw|src|assets|projections)\//i;
const VERB = /^(?:新增|创建|更新|修改|删除|移动|重命名|回退|恢复)/;
/** The service's summary; internal paths in it are replaced by the kind of file. */
export function revisionSummaryText(summary: string | null | undefined): string | null {
  const text = summary?.trim();
  // A text without an internal path is returned trimmed; a blank one becomes null.
  if (!text || !INTERNAL_PATH.test(text)) return text || null;
  // The rest of the text is dropped and rebuilt from three parts. "恢复 /wiki/公司.md 到版本 3" yields
  // 恢复, 页面 and 3, hence "恢复页面到版本 3". An unknown verb or a missing version adds nothing.
  const [verb = ''] = VERB.exec(text) ?? [];
  const fileKind = text.includes('/deliverables/') ? '交付物' : text.includes('/wiki/') ? '页面' : '文件';
  const [, version] = /到版本\s*(\d+)/.exec(text) ?? [];
  return `${verb}${fileKind}${version ? `到版本 ${version}` : ''}`;
}

/** Why a revision cannot be restored completely. */
export function unavailableReason({
  expiredFiles,
  hasVersionedFiles,
  restorable,
}: KbRevision): string | null {
  if (expiredFiles && expiredFiles > 0) return `${expiredFiles} 个版本已清理`;
  // Compared with `false` because an undefined flag means unknown and must not give a reason.
  if (hasVersionedFiles === false) return '仅引用变化';
  return restorable === false ? '仅可查看' : null;
}

/** "版本 #3 · 2 个文件 · 2025/05/12 14:30", without unknown parts. */
export const revisionFacts = ({ seq, changedFiles, createdAt }: KbRevision): string =>
  [
    typeof seq === 'number' && `版本 #${seq}`,
    typeof changedFiles === 'number' && `${changedFiles} 个文件`,
    formatRevisionTime(createdAt),
  ]
    .filter(Boolean)
    .join(' · ');

/** "2025/05/12 14:30"; an invalid time is returned unchanged. */
export const formatRevisionTime = (time: string | null | undefined): string =>
  formatUtcToLocal(time, 'yyyy/mm/dd hh:MM') || time || '';
