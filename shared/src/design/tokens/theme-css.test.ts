/*
 * Guards against style sheets and components that read a CSS variable nobody sets. It collects the
 * names defined by `themeCss()` and by the sources themselves, then lists each use without a
 * definition together with its file.
 */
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

test('every CSS variable in use is defined', () => {
  const texts = new Map(files.map((file) => [file, readFileSync(join(sources, file), 'utf8')]));
  // Matches "--name: value" in style sheets, and "'--name': value" and "setProperty('--name', value)" in components.
  const definition = /(--[a-z][\w-]*)['"]?\s*[:,]/gi;
  // References are removed first, because the comma in `var(--a, 1px)` would otherwise make `--a`
  // look like a definition.
  const defined = new Set(
    [themeCss(), ...texts.values()]
      .flatMap((text) => [...text.replaceAll(/var\(\s*--[\w-]+/g, '').matchAll(definition)])
      .map(([, name]) => name),
  );
  // The bracket must directly follow the name, so a use with a fallback value is not reported.
  const missing = [...texts].flatMap(([file, text]) =>
    Array.from(text.matchAll(/var\(\s*(--[a-z][\w-]*)\s*\)/gi), ([, name = '']) => name)
      .filter((name) => !defined.has(name))
      .map((name) => `${file}: ${name}`),
  );
  expect(missing).toEqual([]);
});
