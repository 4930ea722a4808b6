import type { Plugin } from 'vite';

/**
 * Inlines the styles of the first screen, which would otherwise delay its first render by another request.
 * Their links remain, disabled, because code loaded later looks for them.
 */
export function stylesInPage(): Plugin {
  return {
    name: 'styles-in-page',
    apply: 'build',
    transformIndexHtml: {
      order: 'post',
      handler: (page, { bundle }) =>
        page.replaceAll(/<link rel="stylesheet" crossorigin href="\.\/([^"]+)">/g, (link, file: string) => {
          const styles = bundle?.[file];
          // Relative addresses would no longer resolve within the page.
          if (styles?.type !== 'asset' || /url\((?!["']?(?:data:|#))/.test(String(styles.source)))
            return link;
          return `<style>${String(styles.source)}</style>\n    ${link.replace('>', ' disabled>')}`;
        }),
    },
  };
}
