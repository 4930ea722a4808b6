import type { Plugin } from 'vite';

/** What Vite makes of `(await import('./Page')).Page`, so that nothing else of that file is kept. */
const UNPACKED =
  /async \(\) => \{\s*const \{[^{}]*\} = await (import\([^()]*\));\s*return \{[^{}]*\};?\s*\}/g;

/** Once that is known, the imported file can be handed on as it is: some 5 kB fewer to read at every start. */
export function shortImports(): Plugin {
  return {
    name: 'short-imports',
    apply: 'build',
    renderChunk: { order: 'post', handler: (code) => code.replaceAll(UNPACKED, '() => $1') },
  };
}
