import { beforeEach, expect, it, vi } from 'vitest';
import { ACCOUNTS } from '../../../../../service/account/seed';
import { balanceOf } from '../../../../../service/credit/ledger';
import { xlsx } from '../../../../../service/files/xlsx';
import { testService } from '../../../../../service/testing';
import { fetchAllProspectCompanies } from '../pages';
import {
  commitProspectCompanyImport,
  getProspectCompanyImportJobs,
  getProspectCompanyImportPreview,
  previewProspectCompanyImportCommit,
  startProspectCompanyImport,
} from './import';

const service = testService({ as: 'complete' });
beforeEach(() => void vi.spyOn(console, 'error').mockReturnValue());

const ROWS = [
  ['秋季展会'],
  ['公司名称', '官网', '国家', '邮箱', '联系人'],
  [
    'Lampadina Srl',
    'https://www.lampadina.example/it',
    '意大利',
    'a@lampadina.example; b@lampadina.example',
    'Ugo',
  ],
  ['Lampadina', 'lampadina.example', '', '', ''],
  ['Brightside Ltd', '', 'United Kingdom', '', ''],
  ['', '', '', '', ''],
  ['Third & Sons', 'third.example', 'US', '', ''],
];
const points = () => balanceOf(service.world, ACCOUNTS.complete.user_id);
const names = async () => {
  const { data } = await fetchAllProspectCompanies({});
  return (data as { display_name: string }[]).map(({ display_name }) => display_name);
};

it('imports a workbook in two parts and charges once for each new company', async () => {
  const file = new File([xlsx(ROWS) as Uint8Array<ArrayBuffer>], '展会.xlsx');
  const { data } = await startProspectCompanyImport([file]);
  const { job_id } = data as { job_id: string };
  expect((await getProspectCompanyImportPreview(job_id)).data).toMatchObject({ state: 'queued' });
  service.clock.advance(10_000);
  const preview = (await getProspectCompanyImportPreview(job_id)).data;
  const { companies = [], state } = preview as { companies?: object[]; state: string };
  expect(state).toBe('done');
  expect(companies).toMatchObject([
    { domain: 'lampadina.example', country_code: 'IT', key_contacts: [{ name: 'Ugo' }] },
    { display_name: 'Brightside Ltd', country_code: 'GB' },
    { display_name: 'Third & Sons' },
  ]);

  const start = points();
  const half = companies.slice(0, 2);
  const fee = { created: 2, filled: 0, skipped: 0, points: 2, balance: start, affordable: true };
  expect((await previewProspectCompanyImportCommit(job_id, half)).data).toEqual(fee);
  const first = await commitProspectCompanyImport(half, job_id, 'b1');
  expect(first.data).toMatchObject({ created: 2, charged: 2, remaining_count: 1, all_imported: false });
  expect(await commitProspectCompanyImport(half, job_id, 'b1')).toEqual(first);
  expect(points()).toBe(start - 2);
  expect(await names()).toEqual(expect.arrayContaining(['Lampadina Srl', 'Brightside Ltd']));

  const [job] = (await getProspectCompanyImportJobs()).data as object[];
  expect(job).toMatchObject({ job_id, state: 'partial', imported_count: 2, remaining_count: 1 });
  await commitProspectCompanyImport(companies, job_id, 'b2');
  expect(points()).toBe(start - 3);
  const after = await getProspectCompanyImportPreview(job_id);
  expect(after.data).toMatchObject({ state: 'committed', summary: { all_imported: true } });
});

it('only fills missing fields of known companies; rejects invalid files; expires old uploads', async () => {
  const known = { display_name: 'Lampadina Srl', domain: 'lampadina.example' };
  await commitProspectCompanyImport([{ ...known, phone: '+39 1' }]);
  const again = await commitProspectCompanyImport([{ ...known, phone: '+39 2', industry: '灯具' }]);
  expect(again.data).toMatchObject({ created: 0, filled: 1, charged: 0 });
  const { data } = await fetchAllProspectCompanies({ q: 'lampadina' });
  expect(data).toMatchObject([{ phone: '+39 1', industry: '灯具' }]);

  service.faults.add({ path: '/prospect/companies/import/commit', body: { data: {} }, times: 1 });
  expect((await commitProspectCompanyImport([known])).error).toBe('导入结果为空，请刷新列表确认');

  const broken = await startProspectCompanyImport([new File(['PK, but no zip'], 'a.xlsx')]);
  service.clock.advance(10_000);
  const { job_id } = broken.data as { job_id: string };
  expect((await getProspectCompanyImportPreview(job_id)).data).toMatchObject({ state: 'failed' });
  const old = ((await getProspectCompanyImportJobs()).data as { state: string; job_id: string }[]).at(-1);
  expect(old?.state).toBe('expired');
  const expired = await getProspectCompanyImportPreview(old?.job_id ?? '');
  expect(expired).toMatchObject({ status: 404, error: '任务已过期，请重新上传' });
});

it('rejects a preview without a price; accepts counts that are texts or missing', async () => {
  service.faults.add({ path: '/prospect/companies/import/commit/preview', body: { data: { balance: 5 } } });
  expect((await previewProspectCompanyImportCommit('j', [])).error).toBe('这次没能核对导入结果，请重试');
  const data = { created: '3', filled: null, charged: '3', remaining_count: '0' };
  service.faults.add({ path: '/prospect/companies/import/commit', body: { data } });
  const { data: result } = await commitProspectCompanyImport([], 'j', 'b');
  expect(result).toEqual({ created: 3, charged: 3, remaining_count: 0 });
});

it('gives up an unanswered upload of a small file after two minutes, but not that of a large one', async () => {
  vi.useFakeTimers();
  service.faults.add({ path: '/prospect/companies/import/preview', slow: 3_600_000 });
  const ended: number[] = [];
  for (const size of [100, 3_000_000]) {
    const file = new File([new Uint8Array(size)], `${size}.csv`);
    void startProspectCompanyImport([file]).then(() => ended.push(size));
  }
  await vi.advanceTimersByTimeAsync(130_000);
  expect(ended).toEqual([100]);
});

it('an invalid upload loses at most its own row', async () => {
  const jobs = [
    null,
    { files: ['a.csv'] },
    { job_id: 7, state: 'done', files: [null, 2026], entity_count: '3' },
  ];
  service.faults.add({ path: '/prospect/companies/import/jobs', body: { data: { jobs } } });
  expect((await getProspectCompanyImportJobs()).data).toMatchObject([
    { job_id: '7', state: 'done', files: ['2026'], entity_count: 3 },
  ]);
});
