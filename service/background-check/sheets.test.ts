import { expect, test } from 'vitest';
import { listsIn, rowsOf } from './sheets';

test('identifies companies without names by site or mail address, ignoring other columns', () => {
  const list = [
    ['国家', '网址', '邮箱'],
    ['德国', 'https://www.sol.example/de', 'ann@sol.example'],
    ['法国', '', 'bob@luna.example'],
    ['法国', '', ''],
  ];
  const rows = rowsOf(list).filter(({ likely_header }) => !likely_header);
  expect(rows.map(({ company_name, valid }) => [company_name, valid])).toEqual([
    ['sol.example', true],
    ['bob@luna.example', true],
    ['', false],
  ]);
});

test('without headings, takes names with dots neither for a site nor for a mail address', () =>
  expect(rowsOf([['Acme Inc', 'J.Smith', 'U.S.A', 'acme.example']])).toMatchObject([
    { company_name: 'Acme Inc', domain: 'acme.example', email: null },
  ]));

test('reads the sheet with companies, not a cover or a list of persons before it', () => {
  const companies = [['公司'], ['Sol']];
  expect(listsIn([[['']], [['2026']], [['姓名', '邮箱']], companies])).toEqual([companies]);
});
