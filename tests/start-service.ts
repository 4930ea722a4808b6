import { build } from '../tools/build.mjs';
import { startLocalService } from '../tools/local-service.mjs';

/** Starts one service for all tests and passes its address in an environment variable. */
export default async function startService(): Promise<() => void> {
  await build({ ifChanged: true });
  const service = await startLocalService();
  process.env['LANCE_SERVICE'] = service.origin;
  return () => service.stop();
}
