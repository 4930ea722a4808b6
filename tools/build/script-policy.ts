import { createHash } from 'node:crypto';
import type { Plugin } from 'vite';

const INLINE_SCRIPT = /<script(?![^>]*(?: src=|application\/json))[^>]*>([^]*?)<\/script>/g;

/**
 * Lets the page run only its own scripts. Files of strangers inherit this policy: an SVG picture that the user
 * opens in its own tab has the client's origin, and its script could read the session.
 */
export function scriptPolicy(): Plugin {
  return {
    name: 'script-policy',
    apply: 'build',
    transformIndexHtml: {
      order: 'post',
      handler(page) {
        const hashes = Array.from(page.matchAll(INLINE_SCRIPT), ([, script = '']) => {
          return ` 'sha256-${createHash('sha256').update(script).digest('base64')}'`;
        });
        const policy = `script-src 'self'${hashes.join('')}; worker-src 'self' blob:`;
        return page.replace(
          '<meta charset="utf-8" />',
          (charset) => `${charset}\n    <meta http-equiv="Content-Security-Policy" content="${policy}" />`,
        );
      },
    },
  };
}
