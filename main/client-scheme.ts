import { readFile } from 'node:fs/promises';
import { extname, isAbsolute, join, relative } from 'node:path';
import { app, protocol, session } from 'electron';
import { withDeployment } from '../tools/build/deployment.mjs';
import { contentPolicy } from './content-policy';
import type { Deployment } from './deployment';
import { builtFile } from './built-file';

const SCHEME = 'app';
const ENTRY_PATH = '/index.html';
export const CLIENT_ENTRY = `${SCHEME}://client${ENTRY_PATH}`;

/** Removed in the host: its browser is recent, and the content policy blocks inline scripts. */
const OLDER_BROWSERS = /<script id="older-browsers".*?<\/script>/;

const TYPES: Record<string, string> = {
  '.css': 'text/css',
  '.gif': 'image/gif',
  '.html': 'text/html; charset=utf-8',
  '.ico': 'image/x-icon',
  '.jpg': 'image/jpeg',
  '.js': 'text/javascript',
  '.json': 'application/json',
  '.mjs': 'text/javascript',
  '.mp3': 'audio/mpeg',
  '.mp4': 'video/mp4',
  '.pdf': 'application/pdf',
  '.png': 'image/png',
  '.svg': 'image/svg+xml',
  '.ttf': 'font/ttf',
  '.txt': 'text/plain; charset=utf-8',
  '.wasm': 'application/wasm',
  '.webp': 'image/webp',
  '.woff': 'font/woff',
  '.woff2': 'font/woff2',
};

/** Must run before the app is ready. */
export function declareClientScheme(): void {
  protocol.registerSchemesAsPrivileged([
    { scheme: SCHEME, privileges: { standard: true, secure: true, supportFetchAPI: true, codeCache: true } },
  ]);
}

/** Serves the built client on its own scheme and inserts the deployment's settings into the page. */
export function serveClient(partition: string, deployment: Deployment): void {
  const folder = (!app.isPackaged && process.env['LANCE_CLIENT_DIR']) || builtFile('client');
  const policy = contentPolicy(deployment, !app.isPackaged);
  // The page's crash reporter needs this policy for profiles. It slows script compilation slightly, so it is
  // only set with a reporter.
  const profiled = deployment['CRASH_REPORT_DSN'] ? 'js-profiling' : '';
  session.fromPartition(partition).protocol.handle(SCHEME, async (request) => {
    const { pathname, host } = new URL(request.url);
    try {
      const file = join(folder, decodeURIComponent(pathname === '/' ? ENTRY_PATH : pathname));
      const inside = relative(folder, file);
      if (host !== 'client' || inside.startsWith('..') || isAbsolute(inside)) throw new Error('outside');
      const type = TYPES[extname(file)] ?? 'application/octet-stream';
      const headers = { 'content-type': type, 'x-content-type-options': 'nosniff' };
      if (extname(file) !== '.html') return new Response(await readFile(file), { headers });
      const page = (await readFile(file, 'utf8')).replace(OLDER_BROWSERS, '');
      return new Response(withDeployment(page, deployment), {
        headers: { ...headers, 'content-security-policy': policy, 'document-policy': profiled },
      });
    } catch {
      // A missing entry page must fail to load, so that `page-recovery.ts` handles it.
      return ['/', ENTRY_PATH].includes(pathname)
        ? Response.error()
        : new Response('not found', { status: 404 });
    }
  });
}
