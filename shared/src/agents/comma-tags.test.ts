import { expect, it } from 'vitest';
import { parseCommaTags, serializeCommaTags } from './comma-tags';

it('splits at ASCII and full-width commas and removes duplicates', () => {
  const tags = parseCommaTags('德国, 法国，德国,,USA,usa  ');
  expect(tags).toEqual(['德国', '法国', 'USA', 'usa']);
  expect(serializeCommaTags(tags)).toBe('德国,法国,USA,usa');
  expect(parseCommaTags('')).toEqual([]);
});
