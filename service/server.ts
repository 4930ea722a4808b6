import { createServer } from 'node:http';
import type { AddressInfo } from 'node:net';
import { resolve } from 'node:path';
import { fileURLToPath } from 'node:url';
import { persistWorlds, loadWorlds } from './core/data-file';
import { diskSite } from './core/disk-site';
import { handleNodeRequest } from './core/node-http';
import { createWorlds } from './core/worlds';

interface ServerOptions {
  /** 0 picks a free port. */
  port?: number;
  /** File that stores the worlds between restarts. If omitted, every start has fresh data. */
  dataFile?: string;
  /** The built client, served as the web site. */
  clientDir?: string;
}

export async function startServer({ port = 0, dataFile, clientDir = 'dist/client' }: ServerOptions = {}) {
  const worlds = createWorlds({
    site: diskSite(clientDir),
    ...(dataFile ? { stored: loadWorlds(dataFile) } : {}),
  });
  // An export request lists the ids of all its companies in the URL.
  const server = createServer(
    { maxHeaderSize: 1024 * 1024 },
    (incoming, outgoing) => void handleNodeRequest(incoming, outgoing, worlds.fetch),
  );
  await new Promise<void>((ready, failed) => {
    server.once('error', failed);
    server.listen(port, '127.0.0.1', ready);
  });
  const stopPersisting = dataFile ? persistWorlds(dataFile, worlds) : () => {};
  return {
    origin: `http://127.0.0.1:${(server.address() as AddressInfo).port}`,
    async close() {
      stopPersisting();
      server.closeAllConnections();
      await new Promise((closed) => server.close(closed));
    },
  };
}

if (process.argv[1] && resolve(process.argv[1]) === fileURLToPath(import.meta.url)) {
  const dataFile = process.env['LANCE_DATA_FILE'];
  const server = await startServer({
    port: Number(process.env['PORT'] ?? 0),
    clientDir: resolve(import.meta.dirname, '../client'),
    ...(dataFile ? { dataFile } : {}),
  }).catch((error: NodeJS.ErrnoException) => {
    console.error(
      error.code === 'EADDRINUSE'
        ? `Port ${process.env['PORT']} is in use: leave PORT unset to take a free one.`
        : `service: ${error.message}`,
    );
    process.exit(1);
  });
  console.log(`service listening on ${server.origin}`);
  const stop = () => void server.close().then(() => process.exit());
  process.on('SIGINT', stop);
  process.on('SIGTERM', stop);
}
