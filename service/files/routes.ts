import { mayManage } from '../account/seed';
import { fileResponse, findOr404, HttpError, newestBy, resource, routes, type Call } from '../core';
import { bytesOf, fileAt, ownerOf } from '../knowledge-base/files';
import { fileNameOf } from '../knowledge-base/write-changes';
import { feedbacks } from '../shell/seed';
import { docx, DOCX_TYPE } from './docx';
import { pdf } from './pdf';
import { libraryPage } from './library';
import type { FileRecord } from './records';
import { chatOfFile, contentOf, files } from './seed';
import { zip } from './zip';

const NOT_FOUND = '文件不存在';

function toBody(file: FileRecord, { world, me }: Call) {
  const rated = world
    .get(feedbacks)
    .findLast(
      ({ kind, subject_id, user_id }) => kind === 'file' && subject_id === String(file.id) && user_id === me,
    );
  return {
    ...file,
    chat_name: chatOfFile(world, file)?.name ?? file.chat_name,
    is_favorite: file.favorite_item_id !== null,
    feedback_type: rated?.body['type'] ?? null,
    url: null,
  };
}

/** Finds a file by id among those that the caller may see. */
function fileOf(call: Call, id: unknown): FileRecord {
  const visible = call.world.get(files).filter((file) => mayManage(call.world, call.me, file.user_id));
  return findOr404(visible, id, NOT_FOUND);
}

function readContent(call: Call, file: FileRecord): Uint8Array {
  const content = contentOf(call.world, file);
  if (!content) throw new HttpError(404, NOT_FOUND);
  return content;
}

/**
 * Makes file names unique within an archive and replaces characters that Windows does not allow. A slash, as
 * in "Nordlux A/S", would create a folder.
 */
function uniqueName(original: string, taken: Set<string>): string {
  const name = original.replaceAll(/[\\/:*?"<>|]/g, '_');
  const [, stem = name, ending = ''] = /^(.*?)(\.[^.]*)?$/.exec(name) ?? [];
  let candidate = name;
  for (let number = 2; taken.has(candidate); number += 1) candidate = `${stem} (${number})${ending}`;
  taken.add(candidate);
  return candidate;
}

function setFavorite(call: Call, ids: string[], on: boolean) {
  const mine = call.world.ownedBy(files, call.me);
  for (const file of ids.map((id) => findOr404(mine, id, NOT_FOUND))) {
    if (!on) file.favorite_item_id = null;
    else file.favorite_item_id ??= call.world.nextId('favorite-item');
  }
  return { success: true };
}

const exportRoute =
  (write: (markdown: string) => Uint8Array, ending: string, mimeType: string) => (call: Call) => {
    const { markdown } = call.body;
    if (typeof markdown !== 'string' || !markdown.trim()) throw new HttpError(400, '没有可以导出的内容');
    const name = (call.text('filename') || '报告').replace(/\.(md|pdf|docx)$/i, '');
    const contentBase64 = Buffer.from(write(markdown)).toString('base64');
    return { data: { contentBase64, filename: `${name}${ending}`, mimeType } };
  };

export default routes((on) => {
  on.get('/files/library', (call) => ({ data: libraryPage(call) }));
  resource(on, '/files', {
    records: files,
    order: newestBy('created_at'),
    notFoundText: NOT_FOUND,
    toBody,
    isVisible: (file, call) =>
      file.user_id === call.me && (!call.flag('favorite_only') || file.favorite_item_id !== null),
  });
  on.get('/files/:id/download', (call) => {
    const file = fileOf(call, call.params['id']);
    return fileResponse(readContent(call, file), file.meta.mime_type, file.meta.file_name);
  });
  on.post('/files/batch-download', (call) => {
    const items = (call.body['items'] ?? []) as { fileId?: number; kbPath?: string }[];
    if (!items.length) throw new HttpError(400, '请选择要下载的文件');
    const taken = new Set<string>();
    const owner = ownerOf(call);
    const entries = items.map(({ fileId, kbPath }) => {
      if (kbPath !== undefined) {
        const content = bytesOf(fileAt(call.world, owner, kbPath));
        return { name: uniqueName(fileNameOf(kbPath), taken), content };
      }
      const file = fileOf(call, fileId);
      return { name: uniqueName(file.meta.file_name, taken), content: readContent(call, file) };
    });
    return fileResponse(zip(entries), 'application/zip', `文件 ${call.world.time().slice(0, 10)}.zip`);
  });
  on.open.post('/files/md-to-pdf', exportRoute(pdf, '.pdf', 'application/pdf'));
  on.open.post('/files/md-to-docx', exportRoute(docx, '.docx', DOCX_TYPE));
  on.post('/favorite/files', (call) => setFavorite(call, call.list('file_ids'), true));
  on.delete('/favorite/files', (call) => setFavorite(call, call.list('file_id'), false));
});
