import { expect, test } from 'vitest';
import { docx } from '../../files/docx';
import { readUpload } from './read-upload';

test('converts a price list to a table, with special characters and any reported type', () => {
  const list = '型号,价格,说明\nA1,6.10,"黑|白\n两色"\n\nB2\n';
  expect(readUpload('价格表.CSV', 'application/vnd.ms-excel', Buffer.from(list))).toBe(
    ['| 型号 | 价格 | 说明 |', '| --- | --- | --- |', '| A1 | 6.10 | 黑\\|白 两色 |', '| B2 |  |  |'].join(
      '\n',
    ),
  );
});

test('keeps text, headings and tables of a Word document', () => {
  const text = '# 公司介绍\n\n成立于 1998 年，A & B。\n\n| 型号 | 价格 |\n| --- | --- |\n| A1 | 6.10 |';
  expect(readUpload('介绍.docx', '', docx(text))).toBe(text);
  expect(readUpload('介绍.docx', '', Buffer.from('PK'))).toBe('本地演示读不出 介绍.docx 里的文字。');
});
