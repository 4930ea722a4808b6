import { expect, test } from 'vitest';
import { spreadsheetFormat } from './spreadsheet';

const TEXT = String.raw`mso-number-format:'\@'`;
test.each([
  [
    TEXT,
    '070310',
    '0703.10',
    '3-5',
    '2024-05',
    '12E5',
    '+4930123456',
    '+86-138-0013-8000',
    '=HYPERLINK("x")',
    '@SUM(A1)',
    '-2+3',
  ],
  ["mso-number-format:'0.00'", '8539.50', '12.00', '0.50'],
  ['', '13800138000', '0.5', '-12.5', '+5%', '1,200', '-', '0571 8888 1234', '2026/3/4', 'A-12', '8539.52'],
])('pastes with the format "%s": %s', (format, ...texts) => {
  expect(texts.filter((text) => spreadsheetFormat(text) !== format)).toEqual([]);
});
