import { readFile } from 'node:fs/promises';
import { extname, resolve, sep } from 'node:path';
import { mimeTypeOfName, UNKNOWN_MIME_TYPE } from '@/platform/mime';
import { localDeployment, withDeployment } from '../../tools/build/deployment.mjs';
import type { Site } from './types';

/** Types of files that only web sites have. */
const TYPES: Record<string, string> = {
  '.js': 'text/javascript; charset=utf-8',
  '.css': 'text/css; charset=utf-8',
  '.json': 'application/json; charset=utf-8',
  '.svg': 'image/svg+xml',
  '.ico': 'image/x-icon',
  '.woff2': 'font/woff2',
  '.woff': 'font/woff',
  '.ttf': 'font/ttf',
  '.wasm': 'application/wasm',
};

/** The client's settings when it is served from this world's address. */
function deploymentFor(base: string): Record<string, string> {
  const { origin, pathname } = new URL(base);
  return localDeployment(origin, pathname.split('/')[2] ?? 'local');
}

const readOrNull = (path: string) => readFile(path).catch(() => null);

/** Serves the built client from a folder. */
export function diskSite(folder: string): Site {
  const root = resolve(folder);
  return {
    async file(path) {
      const full = resolve(root, `.${sep}${path}`);
      if (!full.startsWith(root + sep)) return null;
      const content = await readOrNull(full);
      return content && { content, type: TYPES[extname(full)] ?? mimeTypeOfName(full) ?? UNKNOWN_MIME_TYPE };
    },
    async page(base) {
      const page = await readOrNull(resolve(root, 'index.html'));
      return (
        page &&
        withDeployment(page.toString(), deploymentFor(base))
          // All worlds share the client's files, so that browsers read and compile them once.
          .replace(/(src|href)="\.\/assets\//g, '$1="/assets/')
          // The page is also served at deeper paths, where relative file addresses would not resolve.
          .replace(/(src|href)="\.\//g, `$1="${base}/`)
      );
    },
  };
}
