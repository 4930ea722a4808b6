import { mayManage } from '../account/seed';
import { fileResponse, HttpError } from '../core/responses';
import type { Call } from '../core/call';
import { findOr404, newestBy, resource } from '../core/resource';
import { routes } from '../core/router';
import { bytesOf, fileAt, ownerOf } from '../knowledge-base/files';
import { nameOf } from '../knowledge-base/write';
import { feedbacks } from '../shell/seed';
import { docx, pdf } from './documents';
import { library } from './library';
import type { FileRecord } from './records';
import { chatOfFile, contentOf, files } from './seed';
import { zip } from './zip';

const MISSING = '文件不存在';
const WORD = 'application/vnd.openxmlformats-officedocument.wordprocessingml.document';

function show(file: FileRecord, { world, me }: Call) {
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

/** The file that a request names, of the user or of somebody whose files the user may see. */
function fileOf(call: Call, id: unknown): FileRecord {
  const visible = call.world.get(files).filter((file) => mayManage(call.world, call.me, file.user_id));
  return findOr404(visible, id, MISSING);
}

function read(call: Call, file: FileRecord): Uint8Array {
  const content = contentOf(call.world, file);
  if (!content) throw new HttpError(404, MISSING);
  return content;
}

/**
 * Two files of the same name get numbers, or one would hide the other. Windows leaves out those with other signs in their name,
 * and would make a folder of "Nordlux A/S".
 */
function apart(given: string, taken: Set<string>): string {
  const name = given.replaceAll(/[\\/:*?"<>|]/g, '_');
  const [, stem = name, ending = ''] = /^(.*?)(\.[^.]*)?$/.exec(name) ?? [];
  let free = name;
  for (let number = 2; taken.has(free); number += 1) free = `${stem} (${number})${ending}`;
  taken.add(free);
  return free;
}

function favour(call: Call, ids: string[], on: boolean) {
  const mine = call.world.get(files).filter((file) => file.user_id === call.me);
  for (const file of ids.map((id) => findOr404(mine, id, MISSING))) {
    if (!on) file.favorite_item_id = null;
    else file.favorite_item_id ??= call.world.nextId('favorite-item');
  }
  return { success: true };
}

const exported =
  (write: (markdown: string) => Uint8Array, ending: string, mimeType: string) => (call: Call) => {
    const { markdown } = call.body;
    if (typeof markdown !== 'string' || !markdown.trim()) throw new HttpError(400, '没有可以导出的内容');
    const name = (call.text('filename') || '报告').replace(/\.(md|pdf|docx)$/i, '');
    const contentBase64 = Buffer.from(write(markdown)).toString('base64');
    return { data: { contentBase64, filename: `${name}${ending}`, mimeType } };
  };

export default routes((on) => {
  on.get('/files/library', (call) => ({ data: library(call) }));
  resource(on, '/files', {
    records: files,
    order: newestBy('created_at'),
    notFoundText: MISSING,
    toBody: show,
    visible: (file, call) =>
      file.user_id === call.me && (!call.flag('favorite_only') || file.favorite_item_id !== null),
  });
  on.get('/files/:id/download', (call) => {
    const file = fileOf(call, call.params['id']);
    return fileResponse(read(call, file), file.meta.mime_type, file.meta.file_name);
  });
  on.post('/files/batch-download', (call) => {
    const items = (call.body['items'] ?? []) as { fileId?: number; kbPath?: string }[];
    if (!items.length) throw new HttpError(400, '请选择要下载的文件');
    const taken = new Set<string>();
    const owner = ownerOf(call);
    const entries = items.map(({ fileId, kbPath }) => {
      if (kbPath !== undefined) {
        const content = bytesOf(fileAt(call.world, owner, kbPath));
        return { name: apart(nameOf(kbPath), taken), content };
      }
      const file = fileOf(call, fileId);
      return { name: apart(file.meta.file_name, taken), content: read(call, file) };
    });
    return fileResponse(zip(entries), 'application/zip', `文件 ${call.world.time().slice(0, 10)}.zip`);
  });
  on.open.post('/files/md-to-pdf', exported(pdf, '.pdf', 'application/pdf'));
  on.open.post('/files/md-to-docx', exported(docx, '.docx', WORD));
  on.post('/favorite/files', (call) => favour(call, call.list('file_ids'), true));
  on.delete('/favorite/files', (call) => favour(call, call.list('file_id'), false));
});
