import { render, screen } from '@testing-library/react';
import userEvent from '@testing-library/user-event';
import { useState } from 'react';
import { expect, it, test } from 'vitest';
import { buildPageTokens, ProspectListPaginationBar } from '.';

test.each([
  [1, 0, ''],
  [1, 1, '1'],
  [4, 7, '1 2 3 4 5 6 7'],
  [0, 10, '1 2 3 4 5 … 10'],
  [3, 10, '1 2 3 4 5 … 10'],
  [4, 10, '1 2 3 4 5 6 … 10'],
  [5, 10, '1 … 3 4 5 6 7 … 10'],
  [7, 10, '1 … 5 6 7 8 9 10'],
  [8, 10, '1 … 6 7 8 9 10'],
  [99, 10, '1 … 6 7 8 9 10'],
  [4, 8, '1 2 3 4 5 6 … 8'],
])('page %i of %i', (page, totalPages, tokens) =>
  expect(buildPageTokens(page, totalPages).join(' ').replaceAll('ellipsis', '…')).toBe(tokens),
);

it('opens the pressed or typed page, limited to the last one, and does not request the current page', async () => {
  const requested: number[] = [];
  function List() {
    const [page, setPage] = useState(3);
    const show = (next: number) => {
      requested.push(next);
      setPage(next);
    };
    return <ProspectListPaginationBar page={page} totalPages={12} totalCount={230} onPageChange={show} />;
  }
  const user = userEvent.setup();
  render(<List />);
  const field = screen.getByRole<HTMLInputElement>('textbox');
  const type = async (text: string) => {
    await user.clear(field);
    await user.type(field, `${text}{Enter}`);
    return field.value;
  };
  expect(await type('abc')).toBe('3');
  expect(await type('3')).toBe('3');
  expect(requested).toEqual([]);
  expect(await type('999')).toBe('12');
  await user.click(screen.getByRole('button', { name: '下一页' }));
  expect(await type('0')).toBe('1');
  await user.click(screen.getByRole('button', { name: '第 2 页' }));
  expect(field.value).toBe('2');
  expect(screen.getByText('共 230 条，第 2 / 12 页')).toBeTruthy();
  expect(requested).toEqual([12, 1, 2]);
});
