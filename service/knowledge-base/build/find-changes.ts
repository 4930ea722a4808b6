import type { World } from '../../core';
import { bytesOf, filesOf } from '../files';
import { baseOf } from '../knowledge-base';
import { hostOf, siteKey } from '../sites/address';
import { fileNameOf, titleOf, type KbChange } from '../write-changes';
import type { KbBuild } from './progress';
import { readUpload } from './read-upload';
import { sitePagesFor } from './write-profile';

/** The uploaded files and a page for each, without files whose content is known already. */
function changesFromFiles(world: World, { user_id, kind, files }: KbBuild): KbChange[] {
  const existingFiles = filesOf(world, user_id);
  // An uploaded file whose page was deleted is read again.
  const pages = existingFiles.filter(({ path }) => path.startsWith('/wiki/'));
  const inPages = new Set(pages.flatMap(({ path, sources = [] }) => [path, ...sources]));
  const isNew = (content: Uint8Array) =>
    kind === 'rebuild' ||
    !existingFiles.some((file) => inPages.has(file.path) && Buffer.compare(bytesOf(file), content) === 0);
  return files
    .filter(({ content }) => isNew(content))
    .flatMap(({ path, mime, content }) => [
      { path: `/src/uploads/${path}`, content, facts: { kind: 'upload' as const, mime } },
      {
        // The folder is part of the path, since several folders may contain a "价格表.txt". Brackets are
        // replaced, because a link would end at the first one.
        path: `/wiki/上传资料/${path.replace(/\.md$/, '').replaceAll('(', '（').replaceAll(')', '）')}.md`,
        content: `# ${titleOf(fileNameOf(path))}\n\n${readUpload(path, mime, content)}\n`,
        facts: { sources: [`/src/uploads/${path}`] },
      },
    ]);
}

/** The pages of the main site, and one page for each other site. */
function changesFromSites(world: World, { user_id, kind, sites, target }: KbBuild): KbChange[] {
  const [main, ...others] = sites.filter(({ reason }) => !reason);
  if (!main) return [];
  const knownPaths = new Set(kind === 'supplement' ? filesOf(world, user_id).map(({ path }) => path) : []);
  const isNew = ({ path }: KbChange) => !knownPaths.has(path);
  const company = { name: baseOf(world, user_id)?.displayName ?? '', site: hostOf(target ?? main.url) };
  const mainPages = sitePagesFor(company);
  const otherPages = others.map(({ url }) => ({
    path: `/wiki/其他站点/${siteKey(url)}.md`,
    content: `# ${siteKey(url)}\n\n同一家公司的另一个网站，产品与主站相同。\n`,
    facts: { domain: hostOf(url), sources: [url] },
  }));
  return [...mainPages.filter(isNew).slice(0, main.allocated), ...otherPages.filter(isNew)];
}

/** The new content that a build finds. */
export const findChanges = (world: World, build: KbBuild): KbChange[] =>
  build.files.length ? changesFromFiles(world, build) : changesFromSites(world, build);
