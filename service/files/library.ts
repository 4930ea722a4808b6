import { normalizeForSearch } from '@/platform/normalize-for-search';
import type { ChatRecord } from '../chat/records';
import { HttpError, pageOf, type Call } from '../core';
import { isStorageFull } from '../knowledge-base/build/routes';
import { bytesOf, changedAt, filesOf, ownerOf } from '../knowledge-base/files';
import type { KbFile } from '../knowledge-base/records';
import { fileNameOf } from '../knowledge-base/write-changes';
import type { FileRecord } from './records';
import { chatOfFile, files } from './seed';

const FILTERS = {
  source: ['all', 'kb', 'report', 'attachment', 'other'],
  kind: ['all', 'doc', 'image', 'sheet', 'other'],
  kbKind: ['all', 'page', 'image', 'resource', 'upload'],
  sort: ['updated_desc', 'updated_asc', 'name_asc', 'name_desc', 'size_desc', 'size_asc'],
};
const STORAGE_LIMIT = 5 * 1024 ** 3;
const MAX_REFERENCES = 5;

function kindOf(mime: string): string {
  if (mime.startsWith('image/')) return 'image';
  if (/sheet|excel|csv/.test(mime)) return 'sheet';
  return /pdf|word|text|document/.test(mime) ? 'doc' : 'other';
}

/** Types that cannot be previewed or referenced in a chat. */
const UNREADABLE_TYPES = /^(application\/zip|video\/)/;
const allCapabilities = { reference: true, preview: true, download: true, favorite: true };

const fileItem = (file: FileRecord, chat: ChatRecord | undefined) => ({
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
    ...allCapabilities,
    openChat: chat !== undefined,
    ...(UNREADABLE_TYPES.test(file.meta.mime_type)
      ? { reference: false, preview: false, referenceBlockedReason: '该格式暂不支持解析，不能引用到对话' }
      : {}),
  },
});

/** States in which the content of a file was not imported. */
const NOT_IMPORTED = new Set(['blocked', 'unsupported']);
/** What the client calls the parts of a knowledge base. An upload has a page of almost the same name. */
const PLACES: Readonly<Record<string, string>> = {
  wiki: '知识目录',
  deliverables: '业务档案',
  src: '上传资料',
};
const kbItem = (file: KbFile) => ({
  uid: `kb:${file.path}`,
  name: fileNameOf(file.path),
  mime: file.mime,
  sizeBytes: bytesOf(file).length,
  updatedAt: changedAt(file),
  source: 'kb',
  status: file.status,
  location: file.domain || PLACES[file.path.split('/')[1] ?? ''] || '',
  isFavorite: file.is_favorite,
  kb: { path: file.path, kind: file.kind, domain: file.domain },
  capabilities: {
    ...allCapabilities,
    openChat: false,
    ...(NOT_IMPORTED.has(file.status)
      ? { reference: false, preview: false, referenceBlockedReason: '该文件未能收录，暂不能引用到对话' }
      : {}),
  },
});
type Item = ReturnType<typeof fileItem> | ReturnType<typeof kbItem>;
const kbOf = (item: Item) => ('kb' in item ? item.kb : undefined);

/** Matches the name, the folder and the chat of a file. */
const matchesText = (item: Item, text: string): boolean => {
  const places = 'kb' in item ? [item.location, item.kb.path] : [item.chatName];
  return [item.name, ...places].some((field) => normalizeForSearch(field).includes(text));
};

const order: Record<string, (a: Item, b: Item) => number> = {
  updated: (a, b) => a.updatedAt.localeCompare(b.updatedAt),
  name: (a, b) => a.name.localeCompare(b.name, 'zh'),
  size: (a, b) => a.sizeBytes - b.sizeBytes,
};

/** The folder by which a file of the knowledge base is filtered: a site, the uploads, or a folder of pages. */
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

/** The folders with the number of files that each filter lists, including those in subfolders. */
function foldersOf(items: Item[]) {
  const paths = items.map((item) => kbOf(item)?.path ?? '');
  const folders = paths.map(folderOf).filter((folder) => folder !== undefined);
  return [...new Map(folders.map((folder) => [folder.path, folder])).values()].map((folder) => ({
    ...folder,
    count: paths.filter((path) => path.startsWith(`${folder.path}/`)).length,
  }));
}

/** One page of all the user's files, with the counts for the filters. */
export function libraryPage(call: Call) {
  const filterValue = (name: keyof typeof FILTERS, fallback = 'all') => {
    const value = call.query.get(name) ?? fallback;
    if (!FILTERS[name].includes(value)) throw new HttpError(400, '筛选条件无效，已恢复默认筛选', 52150);
    return value;
  };
  const source = filterValue('source');
  const kind = filterValue('kind');
  const kbKind = filterValue('kbKind');
  const [field = '', direction] = filterValue('sort', 'updated_desc').split('_');
  const owner = ownerOf(call);
  const query = normalizeForSearch(call.query.get('q'));
  const dir = call.query.get('dir');

  const all: Item[] = [
    ...call.world.ownedBy(files, owner).map((file) => fileItem(file, chatOfFile(call.world, file))),
    ...filesOf(call.world, owner).map(kbItem),
  ];
  const matching = all.filter(
    (item) => (kind === 'all' || kindOf(item.mime) === kind) && matchesText(item, query),
  );
  const used = all.reduce((sum, item) => sum + item.sizeBytes, 0);
  const favorites = matching.filter((item) => item.isFavorite);
  const searchResults = call.flag('favorite_only') ? favorites : matching;

  const isFrom = (item: Item) => source === 'all' || item.source === source;
  const isInFolder = (item: Item) => !dir || kbOf(item)?.path.startsWith(`${dir}/`);
  const isOfKind = (item: Item) => kbKind === 'all' || kbOf(item)?.kind === kbKind;
  const isShown = (item: Item) => isFrom(item) && isInFolder(item) && isOfKind(item);
  const filteredItems = searchResults.filter(isShown);

  // The client computes the number of pages from these, so each count must equal the length of the filtered
  // list.
  const count = (test: (item: Item) => unknown) => searchResults.filter(test).length;
  const from = (name: string) => count((item) => item.source === name);
  const ofKind = (name: string) => count((item) => kbOf(item)?.kind === name && isInFolder(item));
  const counts = {
    all: searchResults.length,
    kb: count((item) => kbOf(item) && isInFolder(item)),
    report: from('report'),
    attachment: from('attachment'),
    other: from('other'),
    favorite: call.flag('favorite_only') ? filteredItems.length : favorites.length,
    kbKind: Object.fromEntries(FILTERS.kbKind.slice(1).map((name) => [name, ofKind(name)])),
  };
  const sorted = filteredItems.toSorted(order[field]);
  const { items } = pageOf(call, direction === 'desc' ? sorted.toReversed() : sorted, 50);
  return {
    items,
    counts,
    facets: { dirs: foldersOf(searchResults) },
    usage: { totalBytes: isStorageFull(owner) ? STORAGE_LIMIT : used, limitBytes: STORAGE_LIMIT },
    limits: { maxReferences: MAX_REFERENCES },
    scope: { isAdminView: owner !== call.me, ownerUserId: owner },
  };
}
