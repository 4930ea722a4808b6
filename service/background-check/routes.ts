import { accountOf, mayManage } from '../account/seed';
import { findOr404, HttpError, newestBy, routes, type Call } from '../core';
import { membershipOf } from '../credit/membership';
import { readObject } from '../storage/seed';
import { readTables, UnsupportedWorkbook } from '../prospects/import/tables';
import { deleteRecord, listRecords } from './list';
import { CHECK_PRICE, freeChecks } from './quota';
import type { SheetUpload } from './records';
import { sheetUploads } from './seed';
import { isAvailable, listsIn, rowsOf, toUploadBody, toUploadSummary } from './sheets';
import { toQueueBody } from './status';
import { cancelItem, cancelTask, confirmTask, createTask, retryTask, toTaskBody, taskOf } from './tasks';

async function readSheet(call: Call): Promise<SheetUpload> {
  const [file] = (await call.form()).files;
  if (!file?.size) throw new HttpError(400, '文件内容为空');
  let tables;
  try {
    tables = readTables(file.name, new Uint8Array(await file.arrayBuffer()));
  } catch (error) {
    if (error instanceof UnsupportedWorkbook)
      throw new HttpError(400, '表格有密码或格式太旧，请取消密码并另存为 xlsx 后再上传');
    throw new HttpError(400, '表格无法读取，请检查文件是否完整');
  }
  const [list = [], ...others] = listsIn(tables);
  const rows = rowsOf(list);
  if (!rows.length) throw new HttpError(400, '表格里没有内容');
  return {
    id: `up-${call.world.nextId('check-upload')}`,
    user_id: call.me,
    file_name: file.name,
    created_at: call.world.time(),
    rows,
    other_lists: others.length,
    submitted: [],
  };
}

const uploadsOf = ({ world, me }: Call) =>
  world.ownedBy(sheetUploads, me).filter((upload) => isAvailable(world, upload));

export default routes((on) => {
  on.get('/member/background-check-quota', (call) => {
    const { total, remaining } = freeChecks(call.world, call.me);
    return {
      data: {
        free_remaining: remaining,
        free_total: total,
        expire_at: membershipOf(call.world, call.me).member_expire_at,
        next_expire_at: null,
        point_price: CHECK_PRICE,
        is_enterprise: accountOf(call.world, call.me).org_status === 'active',
      },
    };
  });
  /** Returns the report of any chat, whatever its subject, to everyone who may read that chat. */
  on.get('/background-check/reports/content', (call) => {
    const key = call.query.get('key') ?? '';
    const report = readObject(call.world, `files/${key}`);
    if (!report || !mayManage(call.world, call.me, key.split('/')[1] ?? ''))
      throw new HttpError(404, '报告不存在或已被删除');
    return { data: { key, content: new TextDecoder().decode(report.content) } };
  });

  on.get('/background-check/queue', ({ world, me }) => ({ data: toQueueBody(world, me) }));
  on.get('/background-check/companies', listRecords);
  on.post('/background-check/companies/delete', deleteRecord);
  on.post('/background-check/tasks', createTask);
  on.get('/background-check/tasks/:id', (call) => toTaskBody(call.world, taskOf(call)));
  on.post('/background-check/tasks/:id/confirm', confirmTask);
  on.post('/background-check/tasks/:id/cancel', cancelTask);
  on.post('/background-check/tasks/:id/items/:seq/cancel', cancelItem);
  on.post('/background-check/tasks/:id/retry', retryTask);

  on.get('/background-check/uploads', (call) => {
    const items = uploadsOf(call).toSorted(newestBy('created_at')).map(toUploadSummary);
    // Fully submitted uploads are left out.
    return { data: { items: items.filter(({ remaining_count: count }) => count) } };
  });
  on.post('/background-check/uploads', async (call) => {
    const upload = await readSheet(call);
    call.world.get(sheetUploads).push(upload);
    return { data: toUploadBody(upload) };
  });
  on.get('/background-check/uploads/:id', (call) => ({
    data: toUploadBody(findOr404(uploadsOf(call), call.params['id'], '这份表格已过期，请重新上传')),
  }));
});
