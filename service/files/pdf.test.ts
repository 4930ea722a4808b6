import { expect, test } from 'vitest';
import { drawnArabic } from './arabic';
import { pdf } from './pdf';

const drawn = (markdown: string) => Buffer.from(pdf(markdown)).toString('latin1');

test('keeps superscripts as raised digits, and strikes text through', () => {
  // "6" is 36 in hexadecimal.
  expect(drawn('10⁶ 件')).toMatch(/<3130> Tj \/F2 [\d.]+ Tf [\d.]+ Ts <36> Tj 0 Ts/);
  const line = /^0\.7 w ([\d.]+) ([\d.]+) m ([\d.]+) \2 l S$/m;
  expect(drawn('USD 12.50')).not.toMatch(line);
  const [, start, , end] = line.exec(drawn('~~USD 12.50~~ 现价 11')) ?? [];
  // The width of "USD 12.50" in Helvetica with a size of 10.5.
  expect(Number(end) - Number(start)).toBeCloseTo(51.36, 1);
});

test('draws Arabic letters joined and from the right', () => {
  expect(drawnArabic('شركة')).toBe('\uFE94\uFEDB\uFEAE\uFEB7');
  // Lam and alef become one letter; the vowel mark is omitted.
  expect(drawnArabic('سَلام')).toBe('\uFEE1\uFEFC\uFEB3');
});
