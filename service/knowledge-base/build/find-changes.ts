import type { World } from '../../core';
import { bytesOf, filesOf } from '../files';
import { titleOf, type KbChange } from '../write-changes';
import { examplePage } from './example';
import type { KbBuild } from './progress';
import { readUpload } from './read-upload';

/** The uploaded files and a page for each, without files whose content is in a page already. */
function changesFromFiles(world: World, { user_id, files }: KbBuild): KbChange[] {
  const existing = filesOf(world, user_id);
  const pages = existing.filter(({ path }) => path.startsWith('/wiki/'));
  const inPages = new Set(pages.flatMap(({ path, sources = [] }) => [path, ...sources]));
  const known = existing.filter(({ path }) => inPages.has(path)).map(bytesOf);
  return files
    .filter(({ content }) => !known.some((other) => Buffer.compare(other, content) === 0))
    .flatMap(({ path, mime, content }) => [
      { path: `/src/uploads/${path}`, content, facts: { kind: 'upload' as const, mime } },
      {
        // With its folder, since several may contain a "价格表.txt".
        path: `/wiki/上传资料/${path.replace(/\.md$/, '')}.md`,
        content: `# ${titleOf(path)}\n\n${readUpload(path, mime, content)}\n`,
        facts: { sources: [`/src/uploads/${path}`] },
      },
    ]);
}

/** A page for each site that has none. A new main site replaces everything except the user's uploads. */
function changesFromSites(world: World, { user_id, sites, target }: KbBuild): KbChange[] {
  const existing = filesOf(world, user_id);
  const pages = sites.filter(({ reason }) => !reason).map(({ url }) => examplePage(url));
  const replaced = existing.filter(
    ({ path, sources = [] }) =>
      target &&
      pages.every((page) => page.path !== path) &&
      ![path, ...sources].some((one) => one.startsWith('/src/uploads/')),
  );
  return [
    ...replaced.map(({ path }) => ({ path, content: null })),
    ...pages.filter(({ path }) => existing.every((file) => file.path !== path)),
  ];
}

/** What a build changes. */
export const findChanges = (world: World, build: KbBuild): KbChange[] =>
  build.files.length ? changesFromFiles(world, build) : changesFromSites(world, build);
