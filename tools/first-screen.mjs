// @ts-check
/** The script that every start waits for: the page's entry and what its HTML lets it fetch at once. */
import { readFileSync, statSync } from 'node:fs';
import { join } from 'node:path';
import { root } from './setup.mjs';

/** Little more than there is: whatever a start need not wait for is fetched later. */
export const SCRIPT_LIMIT_MB = 0.53;

function firstScreenScript() {
  const client = join(root, 'dist/client');
  // What the page writes into itself is for older browsers alone.
  const names = readFileSync(join(client, 'index.html'), 'utf8').matchAll(
    /(?<!')<[^<>]+(?:src|href)="([^"]+\.js)"/g,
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
