/*
 * Derives everything the search shows about a hit from its path: scope, badge and readable
 * location. One folder table drives these decisions, so a path is classified the same way
 * throughout.
 */
import type { KbSearchHit } from '../api/records';
import type { KbIconName, KbTone } from '../kit';
import { DELIVERABLE_META } from '../view/entries';

export const SEARCH_SCOPES = [
  { key: 'all', label: '全部' },
  { key: 'pages', label: '知识页面' },
  { key: 'deliverables', label: '业务档案' },
  { key: 'assets', label: '图片资料' },
] as const;
export type SearchScope = (typeof SEARCH_SCOPES)[number]['key'];

/**
 * The empty prefix of "all" matches any path, so it must not be used to classify a hit.
 */
const FOLDERS: Record<SearchScope, string> = {
  all: '',
  pages: '/wiki/',
  deliverables: '/deliverables/',
  assets: '/src/',
};
export const hitInScope = (scope: SearchScope, path: string): boolean => path.startsWith(FOLDERS[scope]);

interface HitMeta {
  badge: string;
  tone: KbTone;
  icon: KbIconName;
}
export function searchHitMeta(path: string): HitMeta {
  if (path.startsWith(FOLDERS.assets)) return { badge: '图片资料', tone: 'neutral', icon: 'image' };
  if (path.startsWith(FOLDERS.deliverables)) return { badge: '业务档案', tone: 'brand', icon: 'sparkles' };
  if (path.startsWith(FOLDERS.pages)) return { badge: '知识页面', tone: 'brand', icon: 'book' };
  return { badge: '资料', tone: 'neutral', icon: 'file' };
}

function tryDecode(text: string): string {
  try {
    return decodeURIComponent(text);
  } catch {
    // A stray percent sign, as in "100%.png", makes decoding throw; the text is then kept as it
    // is.
    return text;
  }
}
const readableSegment = (segment: string): string =>
  tryDecode(segment).replace(/\.md$/i, '').replaceAll(/[-_]+/g, ' ').trim();

/** The readable path of a hit. */
export function humanizeKbSearchPath({ path, title }: Pick<KbSearchHit, 'path' | 'title'>): string {
  // Drops the query and fragment, so "index.md?v=2" still ends in ".md".
  const pathname = path.split(/[?#]/, 1)[0] ?? '';
  const segments = pathname.split('/').filter(Boolean);
  const last = segments.at(-1) ?? '';
  if (pathname.startsWith(FOLDERS.deliverables)) {
    const slug = tryDecode(pathname.slice(FOLDERS.deliverables.length)).replace(/\.md$/i, '').trim();
    // A known slug gets its label; otherwise "new_one.MD" becomes "new one".
    const document = DELIVERABLE_META.find((meta) => meta.slug === slug);
    return `业务档案 / ${document?.label ?? (readableSegment(slug) || '未命名档案')}`;
  }
  if (pathname.startsWith(FOLDERS.pages)) {
    const names = segments.slice(1).map(readableSegment);
    // An index page is named after its folder: "/wiki/product/index.md" gives "知识目录 / product".
    if (names.at(-1) === 'index') names.pop();
    return ['知识目录', ...names].join(' / ');
  }
  if (pathname.startsWith(FOLDERS.assets))
    return `图片资料 / ${segments.length > 1 ? tryDecode(last) : '未命名图片'}`;
  return title?.trim() || readableSegment(last) || '资料';
}
