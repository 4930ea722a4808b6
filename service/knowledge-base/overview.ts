import type { KbNavEntry, KbOverview, KbSourceRow } from '@/knowledge-base/api/records';
import type { World } from '../core';
import { baseOf } from './knowledge-base';
import { taskBody, tasksOf } from './build/start';
import { changedAt, documentPath, DOCUMENTS, filesOf, headingOf, fileText } from './files';
import type { KbFile } from './records';
import { hostOf } from './sites/address';
import { fileNameOf, titleOf } from './write-changes';

const ROOT = '/wiki/';
const folderOf = (path: string): string => path.slice(0, path.lastIndexOf('/') + 1);

/** All parent folders of a page, outermost first. */
function parentFolders(path: string): string[] {
  const above: string[] = [];
  for (let folder = folderOf(path); folder.length > ROOT.length; folder = folderOf(folder.slice(0, -1)))
    above.unshift(folder);
  return above;
}

/** The directory; each folder is listed before its first page. */
function directoryOf(pages: KbFile[], company: string): KbNavEntry[] {
  const title = `${company} 知识库`;
  const listed = new Set<string>();
  const newFolders = (path: string) =>
    parentFolders(path).filter((folder) => !listed.has(folder) && listed.add(folder));
  return [
    { path: ROOT, parentPath: null, kind: 'dir', title, displayName: title },
    ...pages.flatMap((page): KbNavEntry[] => [
      ...newFolders(page.path).map((path): KbNavEntry => {
        const name = fileNameOf(path.slice(0, -1));
        return { path, parentPath: folderOf(path.slice(0, -1)), kind: 'dir', title: name, displayName: name };
      }),
      {
        path: page.path,
        parentPath: folderOf(page.path),
        kind: 'page',
        title: headingOf(page),
        displayName: titleOf(page.path),
        sourceCount: page.sources?.length ?? 0,
        updatedAt: changedAt(page),
      },
    ]),
  ];
}

/** Number of text chunks that a search can find. */
const piecesOf = (file: KbFile): number => fileText(file).split(/\n{2,}/).length;

export function toKbOverview(world: World, owner: string): KbOverview {
  const base = baseOf(world, owner);
  const files = filesOf(world, owner);
  const pages = files.filter(({ path }) => path.startsWith(ROOT));
  const builds = tasksOf(world, owner).filter(({ revisionOnly }) => !revisionOnly);
  const stored = files.filter(({ path }) => path.startsWith('/src/'));
  const addresses = new Set(
    pages.flatMap(({ sources = [] }) => sources.filter((one) => !one.startsWith('/'))),
  );
  const [latest] = builds;
  return {
    onboarding: base?.ready ? 'ready' : 'none',
    // A knowledge base made from files is reported only when it is ready; it has no web site.
    binding:
      base && (base.websiteUrl || base.ready)
        ? { websiteUrl: base.websiteUrl, displayName: base.displayName }
        : null,
    kb: base ? { title: base.displayName } : null,
    latestTask: latest ? taskBody(world, latest) : null,
    nav: pages.length ? directoryOf(pages, base?.displayName ?? '') : [],
    stats: {
      pages: pages.length,
      sources: stored.length + addresses.size,
      chunks: pages.reduce((sum, page) => sum + piecesOf(page), 0),
      lastBuildAt:
        builds.find(({ finishedAt, status }) => finishedAt && status !== 'failed')?.finishedAt ?? null,
    },
    deliverables: base?.ready
      ? DOCUMENTS.map((kind) => {
          const document = files.find(({ path }) => path === documentPath(kind));
          return { kind, exists: Boolean(document), updatedAt: document ? changedAt(document) : null };
        })
      : [],
  };
}

/** The sources of a page. */
export const sourceRowsOf = ({ sources = [] }: KbFile): KbSourceRow[] =>
  sources.map((source) =>
    source.startsWith('/')
      ? { title: fileNameOf(source), origin: fileNameOf(source), domain: null }
      : { title: fileNameOf(source) || '首页', origin: source, domain: hostOf(source) },
  );
