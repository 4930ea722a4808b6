import { normalizeForSearch } from '../core/normalize-for-search';
import type { ChatRecord } from '../chat/records';
import { HttpError } from '../core/responses';
import type { Call } from '../core/call';
import { pageOf } from '../core/resource';
import { isExhausted } from '../knowledge-base/build/routes';
import { bytesOf, changedAt, filesOf, ownerOf } from '../knowledge-base/files';
import type { KbFile } from '../knowledge-base/records';
import { nameOf } from '../knowledge-base/write';
import type { FileRecord } from './records';
import { chatOfFile, files } from './seed';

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

/** What no reader can look into. */
const SEALED = /^(application\/zip|video\/)/;
const mayDoAll = { reference: true, preview: true, download: true, favorite: true };

const stored = (file: FileRecord, chat: ChatRecord | undefined) => ({
  uid: `file:${file.id}`,
  name: file.meta.file_name,
  mime: file.meta.mime_type,
  sizeBytes: file.meta.size,
  updatedAt: file.created_at,
  source: file.source as string,
  chatName: chat?.name ?? file.chat_name,
  chatId: file.chat_id,
  isFavorite: file.favorite_item_id !== null,
  file: {
    fileId: file.id,
    key: file.key,
    type: file.meta.tendata_id ? 'tendata' : kindOf(file.meta.mime_type),
    ...(file.meta.tendata_id ? { tendataId: file.meta.tendata_id } : {}),
  },
  capabilities: {
    ...mayDoAll,
    openChat: chat !== undefined,
    ...(SEALED.test(file.meta.mime_type)
      ? { reference: false, preview: false, referenceBlockedReason: '该格式暂不支持解析，不能引用到对话' }
      : {}),
  },
});

/** A file that was not taken in is only a name. */
const NOT_TAKEN_IN = new Set(['blocked', 'error', 'unsupported', 'pending']);
const fromKnowledgeBase = (file: KbFile) => ({
  uid: `kb:${file.path}`,
  name: nameOf(file.path),
  mime: file.mime,
  sizeBytes: bytesOf(file).length,
  updatedAt: changedAt(file),
  source: 'kb',
  status: file.status,
  location: file.domain || '上传资料',
  isFavorite: file.is_favorite,
  kb: { path: file.path, kind: file.kind, domain: file.domain },
  capabilities: {
    ...mayDoAll,
    openChat: false,
    ...(NOT_TAKEN_IN.has(file.status)
      ? { reference: false, preview: false, referenceBlockedReason: '该文件未能收录，暂不能引用到对话' }
      : {}),
  },
});
type Item = ReturnType<typeof stored> | ReturnType<typeof fromKnowledgeBase>;
const kbOf = (item: Item) => ('kb' in item ? item.kb : undefined);

/** Files are found by their names, their folders and the chats they come from. */
const isFound = (item: Item, text: string): boolean => {
  const places = 'kb' in item ? [item.location, item.kb.path] : [item.chatName];
  return [item.name, ...places].some((told) => normalizeForSearch(told).includes(text));
};

const order: Record<string, (a: Item, b: Item) => number> = {
  updated: (a, b) => a.updatedAt.localeCompare(b.updatedAt),
  name: (a, b) => a.name.localeCompare(b.name, 'zh'),
  size: (a, b) => a.sizeBytes - b.sizeBytes,
};

/** The folder that a file of the knowledge base is filtered by: a site, the uploads, or its folder of pages. */
function folderOf(path: string) {
  const [root = '', ...folders] = path.split('/').slice(1, -1);
  const [first] = folders;
  if (!first) return undefined;
  if (root !== 'src') return { path: `/${root}/${folders.join('/')}`, name: folders.at(-1), kind: 'dir' };
  const isUpload = first === 'uploads';
  return {
    path: `/src/${first}`,
    name: isUpload ? '上传资料' : first,
    kind: isUpload ? 'upload' : 'site',
  };
}

/** A folder's count tells what choosing it lists: also what stands in folders below it. */
function foldersOf(items: Item[]) {
  const paths = items.map((item) => kbOf(item)?.path ?? '');
  const folders = paths.map(folderOf).filter((folder) => folder !== undefined);
  return [...new Map(folders.map((folder) => [folder.path, folder])).values()].map((folder) => ({
    ...folder,
    count: paths.filter((path) => path.startsWith(`${folder.path}/`)).length,
  }));
}

/** One page of everything the user owns, with the figures beside it. */
export function library(call: Call) {
  const chosen = (name: keyof typeof FILTERS, fallback = 'all') => {
    const value = call.query.get(name) ?? fallback;
    if (!FILTERS[name].includes(value)) throw new HttpError(400, '筛选条件无效，已恢复默认筛选', 52150);
    return value;
  };
  const source = chosen('source');
  const kind = chosen('kind');
  const kbKind = chosen('kbKind');
  const [field = '', direction] = chosen('sort', 'updated_desc').split('_');
  const owner = ownerOf(call);
  const wanted = normalizeForSearch(call.query.get('q'));
  const dir = call.query.get('dir');
  const domain = call.query.get('domain');

  const all: Item[] = [
    ...call.world
      .get(files)
      .filter(({ user_id }) => user_id === owner)
      .map((file) => stored(file, chatOfFile(call.world, file))),
    ...filesOf(call.world, owner).map(fromKnowledgeBase),
  ];
  const matching = all.filter(
    (item) => (kind === 'all' || kindOf(item.mime) === kind) && isFound(item, wanted),
  );
  const used = all.reduce((sum, item) => sum + item.sizeBytes, 0);
  const favorites = matching.filter((item) => item.isFavorite);
  const common = call.flag('favorite_only') ? favorites : matching;

  const isFrom = (item: Item) => source === 'all' || item.source === source;
  const isInFolder = (item: Item) =>
    (!dir || kbOf(item)?.path.startsWith(`${dir}/`)) && (!domain || kbOf(item)?.domain === domain);
  const isOfKind = (item: Item) => kbKind === 'all' || kbOf(item)?.kind === kbKind;
  const isShown = (item: Item) => isFrom(item) && isInFolder(item) && isOfKind(item);
  const shown = common.filter(isShown);

  // The client turns pages by these, so each count tells what choosing it would list.
  const count = (test: (item: Item) => unknown) => common.filter(test).length;
  const from = (name: string) => count((item) => item.source === name);
  const ofKind = (name: string) => count((item) => kbOf(item)?.kind === name && isInFolder(item));
  const counts = {
    all: common.length,
    kb: count((item) => kbOf(item) && isInFolder(item)),
    report: from('report'),
    attachment: from('attachment'),
    other: from('other'),
    favorite: favorites.filter(isShown).length,
    kbKind: {
      page: ofKind('page'),
      image: ofKind('image'),
      resource: ofKind('resource'),
      upload: ofKind('upload'),
    },
  };
  const sorted = shown.toSorted(order[field]);
  const { items } = pageOf(call, direction === 'desc' ? sorted.toReversed() : sorted, 50);
  return {
    items,
    counts,
    facets: { dirs: foldersOf(common) },
    usage: { totalBytes: isExhausted(owner) ? STORAGE_LIMIT : used, limitBytes: STORAGE_LIMIT },
    limits: { maxReferences: MOST_REFERENCES },
    truncated: false,
    warnings: [],
    scope: { isAdminView: owner !== call.me, ownerUserId: owner },
  };
}
