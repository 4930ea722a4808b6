// @ts-check
/** `npm start`: builds the client, starts the local service and opens the window. Ctrl-C ends all of them. */
import { join } from 'node:path';
import { local, setUp } from './setup.mjs';

await setUp();
const { build } = await import('./build.mjs');
const { localDeployment } = await import('./build/deployment.mjs');
const { launchElectron } = await import('./electron.mjs');
const { startLocalService } = await import('./local-service.mjs');

await build({ ifChanged: true });
const service = await startLocalService({ dataFile: join(local, 'world.json'), shared: true });
console.log(
  `Local service: invented data and a few fixed answers, no real assistant, mails or payments. ${service.origin}/w/local/standin`,
);
const client = launchElectron({
  args: process.argv.slice(2),
  env: {
    LANCE_DEPLOYMENT: JSON.stringify(localDeployment(service.origin)),
    LANCE_USER_DATA: join(local, 'user-data'),
  },
});
for (const signal of /** @type {const} */ (['SIGINT', 'SIGTERM']))
  process.on(signal, () => client.kill(signal));
client.on('exit', (code) => {
  service.stop();
  process.exit(code ?? 0);
});
