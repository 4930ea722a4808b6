import type { Plugin } from 'vite';

/**
 * Loads the styles of shared controls before those of domains, so that domains can override them. Otherwise
 * the order would depend on the first screen opened.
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
          // Scripts are loaded from disk, so preloading is only useful for the first screen.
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
        const inEntry = new Set(entry && stylesOf(entry.fileName));
        stylesBefore = (file) => (stylesOf(file).some((styles) => !inEntry.has(styles)) ? controls : []);
      },
    },
  };
}
