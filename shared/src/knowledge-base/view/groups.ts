import type { KbNavEntry } from '../api/records';
import { navKey } from './tree';

export interface KbNavGroup {
  /** The folder's path without "/wiki/"; '' for pages outside of folders. */
  key: string;
  name: string;
  pages: KbNavEntry[];
}

const topSegment = (key: string): string => key.slice(0, Math.max(0, key.indexOf('/')));

/** Groups pages by top-level folder in the service's order; pages outside of folders come last. */
export function groupNav(nav: readonly KbNavEntry[] | null | undefined): KbNavGroup[] {
  const names = new Map([['', '首页']]);
  const groups = new Map<string, KbNavGroup>();
  for (const { kind, path, displayName, title } of nav ?? [])
    if (kind === 'dir') names.set(navKey(path), displayName || title || navKey(path) || '首页');
  for (const entry of nav ?? []) {
    const page = navKey(entry.path);
    if (entry.kind !== 'page' || !page) continue;
    const key = topSegment(page);
    const group = groups.get(key) ?? { key, name: names.get(key) ?? key, pages: [] };
    group.pages.push(entry);
    groups.set(key, group);
  }
  const list = [...groups.values()];
  return [...list.filter(({ key }) => key), ...list.filter(({ key }) => !key)];
}

export const knowledgeBasePageCount = (nav: readonly KbNavEntry[] | null | undefined): number =>
  nav?.filter(({ kind }) => kind === 'page').length ?? 0;
