import { readdirSync, readFileSync } from 'node:fs';
import { join } from 'node:path';
import { expect, test } from 'vitest';
import { themeCss } from './theme-css';

const sources = join(import.meta.dirname, '../../../..');
const files = ['shared/src', 'renderer'].flatMap((folder) =>
  readdirSync(join(sources, folder), { recursive: true, encoding: 'utf8' })
    .filter((name) => /\.(?:css|tsx?)$/.test(name) && !name.includes('.test.'))
    .map((name) => join(folder, name)),
);

test('every variable that a style uses has a value somewhere', () => {
  const texts = new Map(files.map((file) => [file, readFileSync(join(sources, file), 'utf8')]));
  // "--name: value" of a style sheet, "'--name': value" and "setProperty('--name', value)" of a component.
  const given = /(--[a-z][\w-]*)['"]?\s*[:,]/gi;
  const known = new Set(
    [themeCss(), ...texts.values()]
      .flatMap((text) => [...text.replaceAll(/var\(\s*--[\w-]+/g, '').matchAll(given)])
      .map(([, name]) => name),
  );
  const lost = [...texts].flatMap(([file, text]) =>
    Array.from(text.matchAll(/var\(\s*(--[a-z][\w-]*)\s*\)/gi), ([, name = '']) => name)
      .filter((name) => !known.has(name))
      .map((name) => `${file}: ${name}`),
  );
  expect(lost).toEqual([]);
});
