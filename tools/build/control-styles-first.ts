import type { Plugin } from 'vite';

/**
 * A domain may change the look of a shared control, so the controls' styles come before its own. Without this their order
 * would depend on the screen that the client was started with.
 */
export function controlStylesFirst(): Plugin {
  let stylesBefore: ((file: string) => string[]) | undefined;
  return {
    name: 'control-styles-first',
    apply: 'build',
    config: () => ({
      build: {
        modulePreload: {
          polyfill: false,
          // Scripts lie on the disk: only the first screen's are worth a list of what to fetch ahead.
          resolveDependencies: (file, needed, { hostType }) =>
            hostType === 'html' ? needed : (stylesBefore?.(file) ?? []),
        },
      },
    }),
    generateBundle: {
      order: 'pre',
      handler(_options, bundle) {
        const controls = Object.keys(bundle).filter((name) => /\/design-[^/]*\.css$/.test(name));
        const stylesOf = (file: string, seen = new Set<string>()): string[] => {
          const chunk = bundle[file];
          if (chunk?.type !== 'chunk' || seen.has(file)) return [];
          seen.add(file);
          return [
            ...(chunk.viteMetadata?.importedCss ?? []),
            ...chunk.imports.flatMap((other) => stylesOf(other, seen)),
          ];
        };
        const entry = Object.values(bundle).find((chunk) => chunk.type === 'chunk' && chunk.isEntry);
        const known = new Set(entry && stylesOf(entry.fileName));
        stylesBefore = (file) => (stylesOf(file).some((styles) => !known.has(styles)) ? controls : []);
      },
    },
  };
}
