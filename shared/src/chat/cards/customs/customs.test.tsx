import { fireEvent, render, screen, within } from '@testing-library/react';
import userEvent from '@testing-library/user-event';
import { expect, test } from 'vitest';
import { TendataRounds } from './TendataRounds';

const records = (count: number, from = 1) =>
  Array.from({ length: count }, (_, index) => ({
    id: from + index,
    billNo: `B${from + index}`,
    sumOfUsd: 1234567.891,
  }));
const round = (name: string) => within(screen.getByRole('heading', { name }).parentElement!);

test("shows five records per page and keeps a round's page while other rounds arrive", async () => {
  const user = userEvent.setup();
  const { rerender } = render(<TendataRounds records={records(11)} sizes={[11, 3]} isRunning />);
  const first = round('第 1 轮：11 条');
  await user.click(first.getByRole('button', { name: '下一页' }));
  await user.click(first.getByRole('button', { name: '下一页' }));
  expect(first.getByText('11-11 / 11')).toBeTruthy();
  expect(first.getByRole('button', { name: '下一页' })).toHaveProperty('disabled', true);
  expect(round('第 2 轮：3 条').getByText('海关数据加载中...')).toBeTruthy();

  rerender(<TendataRounds records={records(14)} sizes={[11, 3]} isRunning />);
  expect(first.getByText('B11')).toBeTruthy();
  expect(round('第 2 轮：3 条').getByText('B14')).toBeTruthy();
  rerender(<TendataRounds records={records(4)} sizes={[4]} />);
  expect(round('第 1 轮：4 条').getByText('B1')).toBeTruthy();
});

test('skips an unreadable record without shifting other rounds, and shows no spinner after the answer has ended', () => {
  const spoilt = [...records(2), { role: 'broker' }, ...records(2, 4)];
  render(<TendataRounds records={spoilt} sizes={[3, 0, 2, 6]} />);
  expect(round('第 1 轮：3 条').getAllByRole('row')).toHaveLength(3);
  expect(round('第 2 轮：0 条，不扣小鱼干').getByText('暂无海关数据')).toBeTruthy();
  expect(round('第 3 轮：2 条').getByText('B4')).toBeTruthy();
  expect(round('第 4 轮：6 条').getByText('暂无海关数据')).toBeTruthy();
  expect(screen.getAllByText('1,234,567.891')).toHaveLength(4);
});

test('copies records selected over several rounds as rows and columns', () => {
  render(
    <>
      <TendataRounds records={records(3)} sizes={[2, 1]} />
      <p>这些记录说明</p>
    </>,
  );
  const copied = new Map<string, string>();
  const copy = (from: Element | null, to: Element | null) => {
    getSelection()!.setBaseAndExtent(from!, 0, to!, to!.childNodes.length);
    copied.clear();
    return fireEvent.copy(from!, {
      clipboardData: { setData: (type: string, text: string) => copied.set(type, text) },
    });
  };
  copy(screen.getByText('B2'), screen.getByText('B3'));
  const [second, head, third] = copied
    .get('text/plain')!
    .split('\n')
    .map((line) => line.split('\t'));
  expect(second!.slice(8, 11)).toEqual(['', 'B2', '-']);
  expect(head![9]).toBe('提单号');
  expect(third![7]).toBe('1,234,567.891');
  expect(copied.get('text/html')).toContain('<td>B3</td>');
  copy(screen.getByText('B2'), screen.getByText('B2').nextElementSibling);
  expect(copied.get('text/plain')).toBe('B2\t-');
  // The browser copies a single cell, and selections that include other text.
  expect(copy(screen.getByText('B1'), screen.getByText('B1'))).toBe(true);
  expect(copy(screen.getByText('B2'), screen.getByText('这些记录说明'))).toBe(true);
});
