import { expect, test } from 'vitest';
import type { KbNavEntry } from '../api/records';
import { knowledgeBaseRouteFromLocation, knowledgeBaseUrlForView, type KbRoute } from './address';
import { buildKnowledgeBaseTree, findAncestorKeys, flattenKnowledgeBasePages, type KbTreeNode } from './tree';

test.each<[view: KbRoute['view'], texts: Partial<KbRoute>, address: string]>([
  ['overview', { pagePath: '/wiki/a.md' }, '/knowledge-base'],
  [
    'wiki',
    { pagePath: '/wiki/产品/a b.md' },
    '/knowledge-base/wiki?path=%2Fwiki%2F%E4%BA%A7%E5%93%81%2Fa%20b.md',
  ],
  ['deliverables', { deliverableSlug: 'x' }, '/knowledge-base/deliverables?slug=x'],
  ['search', { searchQuery: ' MOQ 500 ' }, '/knowledge-base/search?q=MOQ%20500'],
  ['search', { searchQuery: '  ' }, '/knowledge-base/search'],
])('%s %o converts to %s and back', (view, texts, address) => {
  expect(knowledgeBaseUrlForView(view, texts)).toBe(address);
  const [path = '', query = ''] = address.split('?');
  const route = knowledgeBaseRouteFromLocation(`${path}/`, query);
  expect(route?.view).toBe(view);
  const text = Object.values(texts)[0]?.trim() ?? '';
  expect(Object.values(route ?? {}).includes(text)).toBe(query !== '');
});

test("a report's address is not a view", () => {
  expect(knowledgeBaseRouteFromLocation('/knowledge-base/files/report/7', '')).toBeNull();
});

const dir = (path: string, more: Partial<KbNavEntry> = {}): KbNavEntry => ({ path, kind: 'dir', ...more });
const page = (path: string, more: Partial<KbNavEntry> = {}): KbNavEntry => ({ path, kind: 'page', ...more });
const NAV = [
  dir('/wiki/', { displayName: '澜灯 知识库' }),
  dir('/wiki/a/'),
  dir('/wiki/a/b/', { parentPath: '/wiki/a/' }),
  page('/wiki/a/b/missing/deep.md'),
  page('/wiki/a/index.md', { parentPath: '/wiki/a/' }),
  page('/wiki/top.md', { title: '' }),
  page('/wiki/top.md', { title: '又一次' }),
];

test('lists each page once, in its nearest known folder, below a root named after the company', () => {
  const tree = buildKnowledgeBaseTree(NAV);
  const outline = (node: KbTreeNode): unknown =>
    node.kind === 'dir' ? [node.title, node.children.map(outline)] : node.title;
  expect(tree.map(outline)).toEqual([
    ['澜灯 企业档案', [['a', [['a/b', ['a/b/missing/deep']], 'a/index']], 'top']],
  ]);
  expect(tree[0]).toMatchObject({
    count: 1,
    indexPath: null,
    children: [{ count: 1, indexPath: '/wiki/a/index.md' }, {}],
  });
  expect(flattenKnowledgeBasePages(NAV).map(({ path }) => path)).toEqual([
    '/wiki/a/b/missing/deep.md',
    '/wiki/a/index.md',
    '/wiki/top.md',
  ]);
  expect(findAncestorKeys(tree, '/wiki/a/b/missing/deep.md')).toEqual(['d:__root__', 'd:a', 'd:a/b']);
  expect(findAncestorKeys(tree, '/wiki/a/index.md')).toEqual(['d:__root__', 'd:a']);
  expect(findAncestorKeys(tree, '/wiki/gone.md')).toEqual([]);
});
