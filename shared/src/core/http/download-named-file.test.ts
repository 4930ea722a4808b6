import { expect, it } from 'vitest';
import { readFilename } from './download-named-file';

it.each([
  ["filename*=UTF-8''%E6%8A%A5%E4%BB%B7.pdf", '报价.pdf'],
  ['filename=report.pdf', 'report.pdf'],
  ['filename="a.pdf"; filename*=UTF-8\'\'b.pdf', 'a.pdf'],
  ['filename*=utf-8\'\'b.pdf; filename="a.pdf"', 'b.pdf'],
  ["filename*=GBK''%B1%A8.pdf; filename=a+b.pdf", 'a+b.pdf'],
  ['filename="Offer; rev 2.pdf"', 'Offer; rev 2.pdf'],
  [String.raw`filename="Offer \"A\".pdf"`, 'Offer "A".pdf'],
  ['filename="50% off.pdf"', '50% off.pdf'],
  ['', undefined],
])('"attachment; %s" names %s', (disposition, name) =>
  expect(readFilename(`attachment; ${disposition}`)).toBe(name),
);
