import { expect, test } from 'vitest';
import { pdf } from './pdf';

const drawn = (markdown: string) => Buffer.from(pdf(markdown)).toString('latin1');

test('keeps powers readable, and strikes text through', () => {
  expect(drawn('10⁶ 件')).toContain(`<${Buffer.from('10^6 ').toString('hex')}> Tj`);
  const line = /^0\.7 w ([\d.]+) ([\d.]+) m ([\d.]+) \2 l S$/m;
  expect(drawn('USD 12.50')).not.toMatch(line);
  const [, start, , end] = line.exec(drawn('~~USD 12.50~~ 现价 11')) ?? [];
  // The width of "USD 12.50" in Helvetica with a size of 10.5.
  expect(Number(end) - Number(start)).toBeCloseTo(51.36, 1);
});
