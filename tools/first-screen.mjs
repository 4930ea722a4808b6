// @ts-check
/** Measures the script that is loaded before the first render: the page's entry and its preloads. */
import { readFileSync, statSync } from 'node:fs';
import { join } from 'node:path';
import { root } from './setup.mjs';

/** Slightly above the current size. Code that is not needed at the start should be loaded later. */
export const SCRIPT_LIMIT_MB = 0.537;

function firstScreenScript() {
  const client = join(root, 'dist/client');
  // Excludes the file for older browsers, in `data-src`.
  const names = readFileSync(join(client, 'index.html'), 'utf8').matchAll(
    /<[^<>]+ (?:src|href)="([^"]+\.js)"/g,
  );
  return (
    Array.from(names, ([, name = '']) => statSync(join(client, name)).size).reduce((a, b) => a + b, 0) / 1e6
  );
}

if (process.argv[1] === import.meta.filename) {
  const size = firstScreenScript();
  console.log(`script of the first screen: ${size.toFixed(3)} MB, at most ${SCRIPT_LIMIT_MB}`);
  if (size > SCRIPT_LIMIT_MB) {
    console.error('Something new loads at every start: `lazyPart`, or an import at first use.');
    process.exit(1);
  }
}
