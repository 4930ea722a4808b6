import { expect, it } from 'vitest';
import { limitMarks, parseForeignJson } from './limit-marks';

const marks = (count: number) => '\u0301'.repeat(count);
const letters = (text: string) => text.replaceAll('◌', '');

it('splits thousands of marks on one letter and loses none', () => {
  const text = `a${marks(100_000)}b`;
  const limited = limitMarks(text);
  expect(limited).not.toMatch(/\p{M}{501}/u);
  expect(letters(limited)).toBe(text);
  for (const json of [JSON.stringify({ text }), `{"text":"a${'\\u0301'.repeat(100_000)}b"}`])
    expect(parseForeignJson(json)).toEqual({ text: limited });
});

it.each(['ที่นี่มีน้ำแข็ง', 'Tiếng Việt', 'مُحَمَّدٌ', 'क्षत्रिय', '👩‍👩‍👧‍👦🏴󠁧󠁢󠁥󠁮󠁧󠁿', `Z${marks(60)}algo`, '已发货'.repeat(1000)])(
  'leaves what people write as it is: %s',
  (text) => {
    expect(limitMarks(text)).toBe(text);
    expect(parseForeignJson(JSON.stringify([text]))).toEqual([text]);
  },
);
