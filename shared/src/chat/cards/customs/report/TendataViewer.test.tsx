import { render, screen, within } from '@testing-library/react';
import userEvent from '@testing-library/user-event';
import { expect, test } from 'vitest';
import { TendataViewer } from './TendataViewer';

const headings = () => screen.getAllByRole('heading').map(({ textContent }) => textContent);

const group = (name: string) => within(screen.getByRole('heading', { name }).parentElement!);
const trade = (id: number) => ({ id, catalog: id % 2 ? 'imports' : 'exports' });

test('shows the sections that have data and leaves out the others', () => {
  const { rerender, container } = render(<TendataViewer data={{ query_company_name: 'Hartwell Ltd' }} />);
  expect(headings()).toEqual(['Hartwell Ltd', '贸易统计']);
  expect(container.textContent).toContain('进口交易0出口交易0');
  expect(container.textContent).toContain('数据更新时间: 未知');

  const contactMethods = [
    { type: 'phone', value: '1' },
    { type: 'phone', value: '2' },
    { type: 'fax', value: '' },
    { type: 'mail', value: 'x' },
  ];
  const bare = { id: 1, catalog: 'imports', sumOfUsd: 0, portOfArrival: 'Hamburg' };
  const transit = { id: 2, catalog: 'transit' };
  // Some registers send numbers.
  const info = { localName: '哈特韦尔', status: '', taxNo: 0 as unknown as string, contactMethods };
  rerender(<TendataViewer data={{ basic_info: info, trade_data: [bare, transit] }} />);
  expect(headings()).toEqual(['企业信息', '基本信息', '联系方式', '贸易统计', '贸易数据', '进口记录 (1)']);
  expect(screen.getAllByRole('term').map(({ textContent }) => textContent)).toEqual([
    '公司名称',
    '税号',
    '电话',
  ]);
  expect(screen.getByRole('listitem').textContent).toBe('未知日期');
});

test('pages imports and exports independently', async () => {
  render(<TendataViewer data={{ trade_data: Array.from({ length: 24 }, (_, index) => trade(index)) }} />);
  await userEvent.click(group('进口记录 (12)').getByRole('button', { name: '下一页' }));
  expect(group('进口记录 (12)').getByText('6-10 / 12')).toBeTruthy();
  expect(group('出口记录 (12)').getByText('1-5 / 12')).toBeTruthy();
});
