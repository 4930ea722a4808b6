import { expect, test } from 'vitest';
import { spreadsheetTextStyle } from './spreadsheet';

test.each([
  [true, '070310', '3-5', '12E5', '+4930123456', '+86-138-0013-8000', '=HYPERLINK("x")', '@SUM(A1)', '-2+3'],
  [false, '13800138000', '-12.5', '+5%', '1,200', '-', '0571 8888 1234', '2026/3/4', 'A-12'],
])('a spreadsheet would change the text: %s', (isChanged, ...texts) => {
  expect(texts.filter((text) => (spreadsheetTextStyle(text) !== '') !== isChanged)).toEqual([]);
});
