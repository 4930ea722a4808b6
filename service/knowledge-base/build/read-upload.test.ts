import { expect, test } from 'vitest';
import { readUpload } from './read-upload';

test('a price list becomes a table, whatever its cells hold and its computer calls it', () => {
  const list = '型号,价格,说明\nA1,6.10,"黑|白\n两色"\n\nB2\n';
  expect(readUpload('价格表.CSV', 'application/vnd.ms-excel', Buffer.from(list))).toBe(
    ['| 型号 | 价格 | 说明 |', '| --- | --- | --- |', '| A1 | 6.10 | 黑\\|白 两色 |', '| B2 |  |  |'].join(
      '\n',
    ),
  );
});
