import { render, screen } from '@testing-library/react';
import { useState } from 'react';
import { expect, it } from 'vitest';
import { press, user } from '@/testing/user';
import type { BackgroundCheckSheetRow } from '../types';
import { chooseRows, correctRow, extraSummary } from './rows';
import { SheetPreviewTable } from './SheetPreviewTable';
import { sheetFileRejection } from './upload-sheet';

const row = (row_no: number, company_name: string, more: Partial<BackgroundCheckSheetRow> = {}) => ({
  row_no,
  company_name,
  domain: null,
  email: null,
  raw_row: company_name,
  valid: company_name !== '',
  duplicate: false,
  likely_header: false,
  ...more,
});

function Sheet({ first, limit }: { first: BackgroundCheckSheetRow[]; limit: number }) {
  const [rows, setRows] = useState(first);
  const [selected, setSelected] = useState<ReadonlySet<number>>(new Set());
  return (
    <SheetPreviewTable
      rows={rows}
      selected={selected}
      onToggle={(at) => setSelected(new Set([...selected, at]))}
      onToggleAll={(select) => setSelected(select ? chooseRows(rows, limit) : new Set())}
      onRemove={(at) => setRows(rows.filter(({ row_no }) => row_no !== at))}
      onUpdate={(at, change) =>
        setRows(rows.map((entry) => (entry.row_no === at ? correctRow(entry, change) : entry)))
      }
    />
  );
}

const checkbox = (name: string) => screen.getByRole<HTMLInputElement>('checkbox', { name });

it('a row without a name can be selected after it was corrected', async () => {
  const first = [row(1, '公司', { likely_header: true }), row(2, 'Acme'), row(3, ''), row(4, 'Brill')];
  render(<Sheet first={first} limit={4} />);
  expect(checkbox('选择第 3 行').disabled).toBe(true);

  await user.click(screen.getByRole('button', { name: '编辑第 3 行' }));
  await user.keyboard('  {Enter}');
  expect(screen.getByRole('alert').textContent).toBe('公司名称不能为空');
  await user.keyboard('Casa {Enter}');
  await user.click(checkbox('选择第 3 行'));
  expect(screen.getByText('可提交 3 家 · 已选 1 家')).toBeDefined();
});

it('selects all rows up to the limit, and then offers to select none', async () => {
  render(<Sheet first={[row(1, 'Acme'), row(2, 'Brill'), row(3, 'Casa')]} limit={2} />);
  await press('全选有效行');
  expect(screen.getByText('可提交 3 家 · 已选 2 家')).toBeDefined();
  expect(checkbox('选择第 3 行').checked).toBe(false);
  await press('移除第 3 行');
  await press('取消全选有效行');
  expect(screen.getByText('可提交 2 家 · 已选 0 家')).toBeDefined();
});

it('applies edits when the focus leaves the editor, and reverts them on cancel', async () => {
  render(<Sheet first={[row(1, 'Acme'), row(2, 'Brill')]} limit={2} />);
  await press('编辑第 1 行');
  await user.type(screen.getByRole('textbox', { name: '公司名称' }), ' GmbH');
  await user.type(screen.getByRole('textbox', { name: '域名' }), 'https://www.acme.example/contact');
  await press('编辑第 2 行');
  expect(screen.getByText('Acme GmbH')).toBeDefined();
  expect(screen.getByText('acme.example')).toBeDefined();
  await user.type(screen.getByRole('textbox', { name: '公司名称' }), ' Ltd');
  await press('全选有效行');
  expect(screen.getByText('Brill Ltd')).toBeDefined();
  await press('取消编辑');
  expect(screen.getByText('Brill')).toBeDefined();
});

it('translates the names of known additional columns', () =>
  expect(extraSummary({ note: '', country: '德国', 来源: '展会' })).toBe('国家：德国 · 来源：展会'));

const MAX_BYTES = 10_485_760;
it.each([
  ['客户.XLSX ', '', MAX_BYTES, null],
  ['export', 'text/csv', 1, null],
  ['客户.xlsx', '', MAX_BYTES + 1, '文件不能超过 10MB'],
  ['客户.csv', 'text/csv', 0, '文件内容为空'],
  ['客户.pdf', 'application/pdf', 0, '仅支持 XLSX / XLS / CSV / TSV 文件'],
])('validates %s of type "%s" with %d bytes: %s', (name, type, size, reason) =>
  expect(sheetFileRejection({ name, type, size })).toBe(reason),
);
