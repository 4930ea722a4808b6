import type { Plugin } from 'vite';

/**
 * Writes the first screen's styles into the page itself: nothing is drawn before them, and a file of their own is one
 * more thing to fetch. What is loaded later looks for the links of the styles it needs, so they stay, switched off.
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
          // Addresses in it are relative to the file.
          if (styles?.type !== 'asset' || /url\((?!["']?(?:data:|#))/.test(String(styles.source)))
            return link;
          return `<style>${String(styles.source)}</style>\n    ${link.replace('>', ' disabled>')}`;
        }),
    },
  };
}
