import { afterAll, beforeAll, expect, test, vi } from 'vitest';
import type { ProspectImportJob, ProspectImportPreview, ProspectImportState } from '../data/import-job';
import { importFeeSummary } from './fee';
import { addImportFiles, formatProspectImportFileSize, validateProspectImportFiles } from './files';
import { formatImportJobTime, importJobFilesLabel, importJobView, stageOfJob, rowsOfPreview } from './jobs';
import {
  areAllSelected,
  arrayOrDash,
  filterProspectImportCompanies,
  getProspectImportCompanyMeta,
  selectableIndexes,
  toggleAll,
  valueOrDash,
} from './rows';

beforeAll(() => void vi.stubEnv('TZ', 'Asia/Shanghai'));
afterAll(() => void vi.unstubAllEnvs());

const file = (name: string, size = 1, lastModified = 0): File =>
  Object.defineProperty(new File([], name, { lastModified }), 'size', { value: size });
const numbered = (count: number, from = 0) =>
  Array.from({ length: count }, (_, index) => file(`${from + index}.csv`));

test.each([
  ['capitals and a trailing space', [file('Report.XLSX ')], undefined],
  ['exactly the maximum size', [file('a.csv', 67_108_864)], undefined],
  ['a byte too much', [file('a.csv', 67_108_864), file('b.csv')], '单次上传文件总大小不能超过 64 MB'],
  ['no extension', [file('xlsx')], '仅支持 xlsx、xlsm、csv、tsv、json 文件'],
  ['an older workbook', [file('a.xls')], '仅支持 xlsx、xlsm、csv、tsv、json 文件'],
  ['an empty file', [file('a.csv', 0)], '文件内容不能为空'],
  ['nothing', [], '请选择要导入的文件'],
])('files: %s', (_, files, message) => {
  expect(validateProspectImportFiles(files)).toBe(message);
});

test.each([
  ['the same file again', numbered(3), numbered(2), 3, undefined],
  ['a modified file', [file('a.csv', 1, 1)], [file('a.csv', 1, 2)], 2, undefined],
  ['too many', numbered(48), numbered(3, 48), 50, '最多上传 50 个文件'],
  ['one of another kind', [], [file('a.csv'), file('b.pdf')], 1, /^已忽略不支持的文件/],
])('adding %s', (_, known, picked, count, message) => {
  const added = addImportFiles(known, picked);
  expect(added.files).toHaveLength(count);
  if (message === undefined) expect(added.message).toBeUndefined();
  else expect(added.message).toMatch(message);
});

test('formats sizes, times and names of uploads', () => {
  expect([1023, 1536, 67_108_864].map(formatProspectImportFileSize)).toEqual(['1023 B', '1.5 KB', '64.0 MB']);
  expect(['2025-03-07T01:05:00', 'soon', null].map(formatImportJobTime)).toEqual(['3 月 7 日 09:05', '', '']);
  expect(importJobFilesLabel(['', ' a.csv ', 'b.xlsx'])).toBe('a.csv 等 2 个');
  expect(importJobFilesLabel(null)).toBe('未命名文件');
});

test.each<[Partial<ProspectImportJob>, string, boolean]>([
  [{ state: 'running' }, '解析中', false],
  [{}, '失败', false],
  [{ state: 'expired' }, '已过期', false],
  [{ state: 'done', remaining_count: 0 }, '已全部导入', true],
  [{ state: 'committed' }, '已全部导入', true],
  [{ state: 'committed', imported_count: 3 }, '部分导入', true],
  [{ state: 'empty', imported_count: 2 }, '部分导入', true],
  [{ state: 'empty', imported_count: -2 }, '待导入', true],
  [{ state: 'odd' as ProspectImportState }, '失败', false],
])('the upload %j has the state "%s"', (job, label, canOpen) => {
  expect(importJobView({ job_id: 'a', ...job })).toMatchObject({ label, canOpen });
});

test.each<[ProspectImportState, object]>([
  ['partial', { name: 'preview', rows: { jobId: 'a', companies: [], remaining: 4 } }],
  ['all_imported', { name: 'preview', rows: { jobId: 'a', companies: [], remaining: 4 } }],
  // The remaining companies can be imported from there.
  ['committed', { name: 'result', jobId: 'a', result: { created: 1 }, remaining: 4 }],
  ['expired', { message: '任务已过期，请重新上传' }],
  ['running', { message: '这个任务还在解析，稍后再来看' }],
])('opens an upload with the state %s', (state, opened) => {
  const job = { job_id: 'a', commit_summary: { created: 1 } };
  expect(stageOfJob(job, { state, remaining_count: 4 })).toEqual(opened);
});

test.each([
  [
    { created: 7, balance: 5 },
    { points: 7, shortage: 2, after: 0, affordable: false },
  ],
  [
    { created: 7, points: 3, balance: 5 },
    { points: 3, shortage: 0, after: 2, affordable: true },
  ],
  [
    { balance: 5, affordable: false },
    { points: 0, affordable: false },
  ],
])('the price of %j', (preview, fee) => {
  expect(importFeeSummary(preview, 7)).toMatchObject(fee);
});

test('allows imports with unlimited points regardless of the balance', () =>
  expect(importFeeSummary({ created: 7, balance: 5 }, 7, true)).toMatchObject({
    shortage: 0,
    affordable: true,
  }));

test('"select all" only changes search results and skips imported companies', () => {
  const companies = [
    { display_name: 'Harbor Ltd' },
    { website_url: 'https://harbor.example' },
    { industry: 'Harbor works', imported: true },
    { description: 'harbor' },
  ];
  const found = selectableIndexes(companies, filterProspectImportCompanies(companies, ' Harbor '));
  expect(found).toEqual([0, 1]);
  const all = toggleAll(found, new Set([1, 3]));
  expect(all).toEqual(new Set([0, 1, 3]));
  expect(toggleAll(found, all)).toEqual(new Set([3]));
  expect(areAllSelected([], all)).toBe(false);
  expect(filterProspectImportCompanies([{ country_code: 'FR' }, { country_code: 'DE' }], '德国')).toEqual([
    1,
  ]);
});

test('displays and finds cells with numbers without changing the companies', () => {
  const company = { display_name: 1688, phone: 49301234, email_addresses: [null, 7], employees: 50 };
  const preview = { companies: [null, company] } as unknown as ProspectImportPreview;
  const { companies } = rowsOfPreview('job', preview);
  expect(companies).toEqual([company]);
  expect(filterProspectImportCompanies(companies, '168')).toEqual([0]);
  expect([valueOrDash(company.phone), arrayOrDash(company.email_addresses)]).toEqual(['49301234', '7']);
  expect(companies.map(getProspectImportCompanyMeta)).toEqual(['50']);
});
