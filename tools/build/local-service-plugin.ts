import { resolve } from 'node:path';
import type { Plugin, ViteDevServer } from 'vite';
import { localDeployment, withDeployment } from './deployment.mjs';

const service = resolve(import.meta.dirname, '../../service');
type Core = typeof import('../../service/core/worlds') & typeof import('../../service/core/node-http');

/**
 * Runs the local service inside the development server, below `/w/…`, and sets its addresses in the page.
 * After a change of the service, the next request gets the new version with fresh data; sessions are kept.
 * `?world=name` in the page's address selects a world other than `local`; `LANCE_DEPLOYMENT` (JSON) another
 * backend.
 */
export function localService(): Plugin {
  let server: ViteDevServer;
  let loaded: Core['createWorlds'] | undefined;
  let worlds: ReturnType<Core['createWorlds']> | undefined;

  async function core(): Promise<Core & { worlds: NonNullable<typeof worlds> }> {
    const [host, http] = (await Promise.all(
      ['worlds', 'node-http'].map((name) => server.ssrLoadModule(`${service}/core/${name}.ts`)),
    )) as [Core, Core];
    if (loaded !== host.createWorlds || !worlds) {
      const signedIn = worlds?.signedIn();
      worlds = host.createWorlds({ site: devSite(server), ...(signedIn ? { signedIn } : {}) });
      loaded = host.createWorlds;
    }
    return { ...host, ...http, worlds };
  }

  return {
    name: 'local-service',
    apply: (_config, { command, mode }) => command === 'serve' && mode !== 'test' && !process.env['VITEST'],
    configureServer(started) {
      server = started;
      server.watcher.add(service);
      server.middlewares.use((incoming, outgoing, next) => {
        if (!incoming.url?.startsWith('/w/')) return next();
        core().then(
          ({ handleNodeRequest, worlds: current }) => handleNodeRequest(incoming, outgoing, current.fetch),
          (error: Error) => {
            server.ssrFixStacktrace(error);
            server.config.logger.error(`The local service does not load: ${error.stack}`);
            outgoing.writeHead(500, { 'content-type': 'application/json' });
            outgoing.end(JSON.stringify({ code: 500, error: `本地服务无法加载：${error.message}` }));
          },
        );
      });
    },
    transformIndexHtml: {
      order: 'pre',
      handler(page, { originalUrl = '/' }) {
        const deployment = process.env['LANCE_DEPLOYMENT'];
        if (deployment) return withDeployment(page, JSON.parse(deployment));
        const origin = (server.resolvedUrls?.local[0] ?? 'http://localhost:5173/').replace(/\/$/, '');
        const world = new URL(originalUrl, origin).searchParams.get('world') ?? 'local';
        return withDeployment(page, localDeployment(origin, world));
      },
    },
  };
}

/** The client's page for addresses of the web site; its files are served by the development server. */
const devSite = (server: ViteDevServer) => ({
  file: async () => null,
  async page(base: string) {
    const { readFile } = await import('node:fs/promises');
    const page = await readFile(resolve(server.config.root, 'index.html'), 'utf8');
    const world = new URL(base).pathname.split('/')[2] ?? 'local';
    return server.transformIndexHtml(`/index.html?world=${world}`, page, `/?world=${world}`);
  },
});
