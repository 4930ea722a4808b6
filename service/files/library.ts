import { mayManage } from '../account/seed';
import { Refusal } from '../core/answers';
import type { Call } from '../core/call';
import { pageOf } from '../core/resource';
import { archive, nameOf, type ArchiveFile } from './archive';
import type { FileRecord } from './records';
import { files } from './seed';

const FILTERS = {
  source: ['all', 'kb', 'report', 'attachment', 'other'],
  kind: ['all', 'doc', 'image', 'sheet', 'other'],
  kbKind: ['all', 'page', 'image', 'resource', 'upload'],
  sort: ['updated_desc', 'updated_asc', 'name_asc', 'name_desc', 'size_desc', 'size_asc'],
};
const STORAGE_LIMIT = 5 * 1024 ** 3;
const MOST_REFERENCES = 5;

function kindOf(mime: string): string {
  if (mime.startsWith('image/')) return 'image';
  if (/sheet|excel|csv/.test(mime)) return 'sheet';
  return /pdf|word|text|document/.test(mime) ? 'doc' : 'other';
}

const mayDoAll = { reference: true, preview: true, download: true, favorite: true };

const stored = (file: FileRecord) => ({
  uid: `file:${file.id}`,
  name: file.meta.file_name,
  mime: file.meta.mime_type,
  sizeBytes: file.meta.size,
  updatedAt: file.created_at,
  source: file.source as string,
  chatName: file.chat_name,
  chatId: file.chat_id,
  isFavorite: file.favorite_item_id !== null,
  file: {
    fileId: file.id,
    key: file.key,
    type: file.meta.tendata_id ? 'tendata' : kindOf(file.meta.mime_type),
    ...(file.meta.tendata_id ? { tendataId: file.meta.tendata_id } : {}),
  },
  capabilities: { ...mayDoAll, openChat: true },
});

const folderOf = (path: string) => path.slice(0, path.lastIndexOf('/'));
const archived = ({ path, kind, domain, ...file }: ArchiveFile) => ({
  uid: `kb:${path}`,
  name: nameOf(path),
  mime: file.mime,
  sizeBytes: file.size,
  updatedAt: file.updated_at,
  source: 'kb',
  status: 'ready',
  location: folderOf(path) || '企业档案',
  isFavorite: file.is_favorite,
  kb: { path, kind, domain },
  capabilities: { ...mayDoAll, openChat: false },
});
type Item = ReturnType<typeof stored> | ReturnType<typeof archived>;
const kbOf = (item: Item) => ('kb' in item ? item.kb : undefined);

const order: Record<string, (a: Item, b: Item) => number> = {
  updated: (a, b) => a.updatedAt.localeCompare(b.updatedAt),
  name: (a, b) => a.name.localeCompare(b.name, 'zh'),
  size: (a, b) => a.sizeBytes - b.sizeBytes,
};

function countsOf(all: Item[]) {
  const count = (test: (item: Item) => boolean) => all.filter(test).length;
  const from = (source: string) => count((item) => item.source === source);
  const ofKind = (kind: string) => count((item) => kbOf(item)?.kind === kind);
  return {
    all: all.length,
    kb: from('kb'),
    report: from('report'),
    attachment: from('attachment'),
    other: from('other'),
    favorite: count((item) => item.isFavorite),
    kbKind: {
      page: ofKind('page'),
      image: ofKind('image'),
      resource: ofKind('resource'),
      upload: ofKind('upload'),
    },
  };
}

function folders(all: Item[]) {
  const counts = new Map<string, number>();
  for (const item of all) {
    const path = folderOf(kbOf(item)?.path ?? '');
    if (path) counts.set(path, (counts.get(path) ?? 0) + 1);
  }
  return [...counts].map(([path, count]) => ({ path, name: nameOf(path), count, kind: 'dir' }));
}

/** One page of everything the user owns, with the figures beside it. */
export function library(call: Call) {
  const chosen = (name: keyof typeof FILTERS, fallback = 'all') => {
    const value = call.query.get(name) ?? fallback;
    if (!FILTERS[name].includes(value)) throw new Refusal(400, '筛选条件无效，已恢复默认筛选', 52150);
    return value;
  };
  const source = chosen('source');
  const kind = chosen('kind');
  const kbKind = chosen('kbKind');
  const [field = '', direction] = chosen('sort', 'updated_desc').split('_');
  const owner = call.query.get('ownerUserId') ?? call.me;
  if (!mayManage(call.world, call.me, owner)) throw new Refusal(403, '无权查看该用户的文件');

  const own = <T extends { user_id: string }>(records: T[]) =>
    records.filter(({ user_id }) => user_id === owner);
  const all: Item[] = [
    ...own(call.world.get(files)).map(stored),
    ...own(call.world.get(archive)).map(archived),
  ];
  const wanted = call.query.get('q')?.trim().toLowerCase() ?? '';
  const dir = call.query.get('dir');
  const domain = call.query.get('domain');
  const shown = all.filter(
    (item) =>
      (source === 'all' || item.source === source) &&
      (kind === 'all' || kindOf(item.mime) === kind) &&
      (kbKind === 'all' || kbOf(item)?.kind === kbKind) &&
      (!dir || kbOf(item)?.path.startsWith(`${dir}/`)) &&
      (!domain || kbOf(item)?.domain === domain) &&
      (!call.flag('favorite_only') || item.isFavorite) &&
      item.name.toLowerCase().includes(wanted),
  );
  const sorted = shown.toSorted(order[field]);
  const { items } = pageOf(call, direction === 'desc' ? sorted.toReversed() : sorted, 50);
  return {
    items,
    counts: countsOf(all),
    facets: { dirs: folders(all) },
    usage: { totalBytes: all.reduce((sum, item) => sum + item.sizeBytes, 0), limitBytes: STORAGE_LIMIT },
    limits: { maxReferences: MOST_REFERENCES },
    truncated: false,
    warnings: [],
    scope: { isAdminView: owner !== call.me, ownerUserId: owner },
  };
}
