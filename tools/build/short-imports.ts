import type { Plugin } from 'vite';

/** Vite's output for `(await import('./Page')).Page`, from which it removes unused exports. */
const UNPACKED =
  /async \(\) => \{\s*const \{[^{}]*\} = await (import\([^()]*\));\s*return \{[^{}]*\};?\s*\}/g;

/**
 * After unused exports have been removed, the imported module can be returned directly. This saves about 5 kB
 * of script at every start.
 */
export function shortImports(): Plugin {
  return {
    name: 'short-imports',
    apply: 'build',
    renderChunk: { order: 'post', handler: (code) => code.replaceAll(UNPACKED, '() => $1') },
  };
}
