import type { KbNavEntry } from '../api/records';

interface KbPageNode {
  kind: 'page';
  key: string;
  title: string;
  path: string;
  /** An index page is not listed; its folder opens it. */
  hidden: boolean;
  children: [];
}
export interface KbDirNode {
  kind: 'dir';
  key: string;
  title: string;
  path: string;
  hidden: false;
  children: KbTreeNode[];
  /** Pages directly in it, the index page included. */
  count: number;
  indexPath: string | null;
}
export type KbTreeNode = KbPageNode | KbDirNode;

/** Folders at this depth are shown empty. */
const MAX_DEPTH = 12;

/** An entry's key: its path without "/wiki/" and ".md". */
export const navKey = (path: string | null | undefined): string =>
  (path ?? '')
    .replace(/^\/wiki\//, '')
    .replace(/^\/+/, '')
    .replace(/\.md$/, '')
    .replace(/\/+$/, '');

export const isIndexPagePath = (path: string): boolean => /(^|\/)index$/.test(navKey(path));

const parentKey = (key: string): string => key.slice(0, Math.max(0, key.lastIndexOf('/')));

/**
 * The nearest ancestor folder that the service lists; '' for the root. A page without `parentPath` is placed by its path,
 * a folder without one at the top.
 */
function parentOf(entry: KbNavEntry, folders: ReadonlySet<string>): string {
  const key = navKey(entry.path);
  let parent = navKey(entry.parentPath) || (entry.kind === 'page' ? parentKey(key) : '');
  while (parent && !folders.has(parent)) parent = parentKey(parent);
  return parent === key ? '' : parent;
}

const folderFacts = (children: readonly KbTreeNode[]) => {
  const pages = children.filter(({ kind }) => kind === 'page');
  return { count: pages.length, indexPath: pages.find(({ hidden }) => hidden)?.path ?? null };
};

/** The root folder's title: the company's name with "企业档案". */
function rootTitle({ displayName, title }: KbNavEntry): string {
  const name = (displayName || title || '').replace(/\s*知识库$/, '').trim() || '企业档案';
  return name.endsWith('企业档案') ? name : `${name} 企业档案`;
}

/** The title of a page's folder; null if unknown. */
export function folderTitleOf(nav: readonly KbNavEntry[], pagePath: string): string | null {
  const page = nav.find(({ path }) => path === pagePath);
  const folder = page && nav.find(({ kind, path }) => kind === 'dir' && path === page.parentPath);
  if (!folder) return null;
  return navKey(folder.path) ? folder.displayName || folder.title || null : rootTitle(folder);
}

/** Builds the directory's tree: a single root if the service lists one, else the top-level entries. */
export function buildKnowledgeBaseTree(nav: readonly KbNavEntry[] | null | undefined): KbTreeNode[] {
  const entries = nav ?? [];
  const roots = entries.filter(({ path }) => !navKey(path));
  const root = roots.find(({ kind }) => kind === 'dir') ?? roots[0];
  const listed = entries.filter(({ path }) => navKey(path));
  const folders = new Set(listed.filter(({ kind }) => kind === 'dir').map(({ path }) => navKey(path)));
  const inFolder = new Map<string, KbNavEntry[]>();
  for (const entry of listed) {
    const parent = parentOf(entry, folders);
    const siblings = inFolder.get(parent);
    if (siblings) siblings.push(entry);
    else inFolder.set(parent, [entry]);
  }

  /** Keys of the entries in the tree. The service may list an entry twice. */
  const placed = new Set<string>();
  const nodesIn = (folder: string, depth: number): KbTreeNode[] =>
    (inFolder.get(folder) ?? []).flatMap((entry): KbTreeNode[] => {
      const key = navKey(entry.path);
      if (placed.has(key)) return [];
      placed.add(key);
      const node = { title: entry.title || entry.displayName || key || '未命名', path: entry.path };
      if (entry.kind !== 'dir')
        return [{ ...node, kind: 'page', key: `p:${key}`, hidden: isIndexPagePath(key), children: [] }];
      const children = depth < MAX_DEPTH ? nodesIn(key, depth + 1) : [];
      return [{ ...node, kind: 'dir', key: `d:${key}`, hidden: false, children, ...folderFacts(children) }];
    });

  const top = nodesIn('', 0);
  if (!root) return top;
  const title = rootTitle(root);
  return [
    { kind: 'dir', key: 'd:__root__', title, path: '', hidden: false, children: top, ...folderFacts(top) },
  ];
}

/** All pages in tree order, used for "next" and "previous". */
export function flattenKnowledgeBasePages(nav: readonly KbNavEntry[] | null | undefined): KbNavEntry[] {
  // Reversed, so that the first of several entries with the same path is used.
  const byPath = new Map((nav ?? []).toReversed().map((entry) => [entry.path, entry]));
  const pagesOf = (nodes: readonly KbTreeNode[]): KbNavEntry[] =>
    nodes.flatMap((node) => (node.kind === 'page' ? (byPath.get(node.path) ?? []) : pagesOf(node.children)));
  return pagesOf(buildKnowledgeBaseTree(nav));
}

export const firstKnowledgeBasePagePath = (nav: readonly KbNavEntry[] | null | undefined): string | null =>
  flattenKnowledgeBasePages(nav)[0]?.path ?? null;

function trailTo(path: string, nodes: readonly KbTreeNode[]): string[] | null {
  for (const node of nodes) {
    if (node.kind === 'page') {
      if (node.path === path) return [];
      continue;
    }
    const inside = node.indexPath === path ? [] : trailTo(path, node.children);
    if (inside) return [node.key, ...inside];
  }
  return null;
}
/** The keys of the folders that contain a page. An index page counts as its folder: the folder's key is included. */
export const findAncestorKeys = (tree: readonly KbTreeNode[], path: string): string[] =>
  trailTo(path, tree) ?? [];
