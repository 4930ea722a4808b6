import type { Plugin, Rollup } from 'vite';

const FIRST_SCREEN = 'chat/window/ChatPage.tsx';

const link = (rel: string, fileName: string) => ({
  tag: 'link',
  attrs: { rel, crossorigin: true, href: `./${fileName}` },
  injectTo: 'head' as const,
});

/** Lets the page fetch its first screen together with the client's entry instead of after running it. */
export const preloadFirstScreen = (): Plugin => ({
  name: 'preload-first-screen',
  apply: 'build',
  transformIndexHtml: {
    order: 'post',
    handler(_html, { bundle, chunk: entry }) {
      const chunks = Object.values(bundle ?? {}).filter((output) => output.type === 'chunk');
      const screen = chunks.find((chunk) => chunk.facadeModuleId?.endsWith(FIRST_SCREEN));
      if (!screen || !entry) return [];
      const needed = new Set<Rollup.OutputChunk>();
      const add = (chunk: Rollup.OutputChunk): void => {
        if (chunk === entry || needed.has(chunk)) return;
        needed.add(chunk);
        for (const other of chunks) if (chunk.imports.includes(other.fileName)) add(other);
      };
      add(screen);
      const styles = [...needed].flatMap((chunk) => [...(chunk.viteMetadata?.importedCss ?? [])]);
      return [
        ...Array.from(needed, ({ fileName }) => link('modulepreload', fileName)),
        ...Array.from(new Set(styles), (fileName) => link('stylesheet', fileName)),
      ];
    },
  },
});
