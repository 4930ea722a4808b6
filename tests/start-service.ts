import { build } from '../tools/build.mjs';
import { startLocalService } from '../tools/local-service.mjs';

/** One service for all tests; its address travels in the environment. */
export default async function startService(): Promise<() => void> {
  await build({ ifChanged: true });
  const service = await startLocalService();
  process.env['LANCE_SERVICE'] = service.origin;
  return () => service.stop();
}
