/*
 * Holds the library's filter state as plain values, along with the options, tabs, titles and page
 * counts derived from it. The functions change nothing they receive; `withSource` returns a new
 * object. Switching through it keeps the filters consistent: going from a folder of the knowledge
 * base to the reports clears `dir` and `kbKind`, and going to the knowledge base resets `kind`.
 */
import type {
  FileDirFacet,
  FileLibraryCounts,
  FileLibraryItem,
  FileLibraryReply,
} from '@/conversation/library/types';
import { numberOrZero } from '@/platform/read-value';

/**
 * The sources a file can have, plus 'all', which is a filter value and not a source of a file.
 */
export type FileSource = 'all' | FileLibraryItem['source'];
type FileKind = 'all' | 'doc' | 'image' | 'sheet' | 'other';
type KbFileKind = 'all' | 'page' | 'image' | 'resource' | 'upload';
type FileSort = 'updated_desc' | 'updated_asc' | 'name_asc' | 'name_desc' | 'size_desc' | 'size_asc';

/** The filters of the library, except the search text. */
export interface LibraryFilters {
  source: FileSource;
  kind: FileKind;
  /** Only for the source "kb", in place of `kind`. */
  kbKind: KbFileKind;
  /** A folder of the knowledge base. */
  dir: string | null;
  sort: FileSort;
  /**
   * Applies on top of the source and replaces the page title while it is on.
   */
  favoriteOnly: boolean;
}
export const DEFAULT_FILTERS: LibraryFilters = {
  source: 'all',
  kind: 'all',
  kbKind: 'all',
  dir: null,
  sort: 'updated_desc',
  favoriteOnly: false,
};

export const KIND_OPTIONS: readonly { value: FileKind; label: string }[] = [
  { value: 'all', label: '全部类型' },
  { value: 'doc', label: '文档' },
  { value: 'image', label: '图片' },
  { value: 'sheet', label: '表格' },
  { value: 'other', label: '其他' },
];
export const SORT_OPTIONS: readonly { value: FileSort; label: string }[] = [
  { value: 'updated_desc', label: '最近更新' },
  { value: 'updated_asc', label: '最早更新' },
  { value: 'name_asc', label: '名称 A→Z' },
  { value: 'name_desc', label: '名称 Z→A' },
  { value: 'size_desc', label: '大小从大到小' },
  { value: 'size_asc', label: '大小从小到大' },
];

/**
 * The keys match those of the counts, so each tab looks up its own number; a missing count shows
 * as 0.
 */
export const sourceTabItems = (counts: FileLibraryCounts = {}) =>
  (
    [
      ['all', '全部'],
      ['kb', '档案文件'],
      ['report', '报告'],
      ['attachment', '对话附件'],
      ['other', '其他'],
    ] as const
  ).map(([key, label]) => ({ key, label, count: counts[key] ?? 0 }));

/**
 * The 'all' tab takes its number from `kb` and not from the sum of the kinds, so the two can
 * differ.
 */
export const kbKindTabItems = ({ kb = 0, kbKind = {} }: FileLibraryCounts = {}) => {
  const { page = 0, image = 0, resource = 0, upload = 0 } = kbKind;
  return [
    { key: 'all', label: '全部', count: kb },
    { key: 'page', label: '网页', count: page },
    { key: 'image', label: '图片', count: image },
    { key: 'resource', label: '资料', count: resource },
    { key: 'upload', label: '上传原件', count: upload },
  ] as const;
};

const SOURCE_TITLES: Record<FileSource, readonly [title: string, description: string]> = {
  all: ['全部文件', '统一查看企业档案里的文件、报告与对话附件'],
  kb: ['档案文件', '网页、图片、资料与上传原件，在文件页中统一只读浏览'],
  report: ['报告', 'AI 在对话中生成并保存的 Markdown 报告'],
  attachment: ['对话附件', '对话中上传的图片与文档'],
  other: ['其他', '历史类型与特殊数据文件'],
};
/**
 * Favourites win over the source. The grid text replaces the description only for 'all'; with the
 * source 'report' the grid keeps the usual one.
 */
export function titleOf({ source, favoriteOnly }: LibraryFilters, isGrid: boolean) {
  if (favoriteOnly) return ['收藏的文件', '跨来源收藏的常用文件'] as const;
  const [title, description] = SOURCE_TITLES[source];
  return [title, isGrid && source === 'all' ? '网格浏览 · 支持跨来源批量下载与引用' : description] as const;
}

/** Changes the source and resets the filters that it does not offer. */
export const withSource = (filters: LibraryFilters, source: FileSource): LibraryFilters => ({
  ...filters,
  source,
  ...(source === 'kb' ? { kind: 'all' } : { kbKind: 'all', dir: null }),
});

/**
 * Files per page, as used to turn a total into a number of pages.
 */
export const PAGE_SIZE = 50;
/** Number of files and pages for the filters. */
export function pageCountOf({ source, kbKind }: LibraryFilters, counts: FileLibraryReply['counts']) {
  // A chosen `kbKind` takes precedence over the source, which relies on `withSource` resetting it
  // outside the knowledge base. The other filters are not read here.
  const total = numberOrZero(kbKind === 'all' ? counts?.[source] : counts?.kbKind?.[kbKind]);
  // Rounds up, so 101 files give 3 pages, and an empty library still has page 1.
  return { total, pages: Math.max(1, Math.ceil(total / PAGE_SIZE)) };
}

/**
 * Prefers the name from the folder list, then the last non-empty part of the path: '/wiki/pumps/'
 * gives 'pumps' despite the final slash. A path of slashes alone is returned as it is.
 */
export const folderName = (dir: string, folders: readonly FileDirFacet[]): string =>
  folders.find(({ path }) => path === dir)?.name || dir.split('/').findLast(Boolean) || dir;
