import { mayManage } from '../account/seed';
import { Refusal } from '../core/answers';
import type { Call } from '../core/call';
import { pageOf } from '../core/resource';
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

const show = (file: FileRecord) => ({
  uid: `file:${file.id}`,
  name: file.meta.file_name,
  mime: file.meta.mime_type,
  sizeBytes: file.meta.size,
  updatedAt: file.created_at,
  source: file.source,
  chatName: file.chat_name,
  chatId: file.chat_id,
  isFavorite: file.favorite_item_id !== null,
  file: {
    fileId: file.id,
    key: file.key,
    type: file.meta.tendata_id ? 'tendata' : kindOf(file.meta.mime_type),
    ...(file.meta.tendata_id ? { tendataId: file.meta.tendata_id } : {}),
  },
  capabilities: { reference: true, preview: true, download: true, openChat: true, favorite: true },
});

const order: Record<string, (a: FileRecord, b: FileRecord) => number> = {
  updated: (a, b) => a.created_at.localeCompare(b.created_at),
  name: (a, b) => a.meta.file_name.localeCompare(b.meta.file_name, 'zh'),
  size: (a, b) => a.meta.size - b.meta.size,
};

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

  const all = call.world.get(files).filter((file) => file.user_id === owner);
  const wanted = call.query.get('q')?.trim().toLowerCase() ?? '';
  const shown = all.filter(
    (file) =>
      (source === 'all' || file.source === source) &&
      (kind === 'all' || kindOf(file.meta.mime_type) === kind) &&
      // These two belong to the knowledge base, which has no files of its own here yet.
      kbKind === 'all' &&
      !call.query.get('dir') &&
      (!call.flag('favorite_only') || file.favorite_item_id !== null) &&
      file.meta.file_name.toLowerCase().includes(wanted),
  );
  const sorted = shown.toSorted(order[field]);
  const { items } = pageOf(call, direction === 'desc' ? sorted.toReversed() : sorted, 50);
  const from = (name: FileRecord['source']) => all.filter((file) => file.source === name).length;
  return {
    items: items.map(show),
    counts: {
      all: all.length,
      kb: 0,
      report: from('report'),
      attachment: from('attachment'),
      other: from('other'),
      favorite: all.filter((file) => file.favorite_item_id !== null).length,
      kbKind: { page: 0, image: 0, resource: 0, upload: 0 },
    },
    facets: { dirs: [] },
    usage: { totalBytes: all.reduce((sum, file) => sum + file.meta.size, 0), limitBytes: STORAGE_LIMIT },
    limits: { maxReferences: MOST_REFERENCES },
    truncated: false,
    warnings: [],
    scope: { isAdminView: owner !== call.me, ownerUserId: owner },
  };
}
