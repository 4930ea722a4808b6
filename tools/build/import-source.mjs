// @ts-check
import { build } from 'vite';
import { resolve } from 'node:path';
import { root } from '../setup.mjs';

/**
 * Imports a TypeScript file of the client into a tool. Bundles it first: Vite's `runnerImport` gives up on a module after
 * a minute, which a busy machine can take.
 * @param {string} file
 * @returns {Promise<{ module: any, dependencies: string[] }>} the module, and all files it consists of
 */
export async function importSource(file) {
  const result = await build({
    configFile: false,
    root,
    logLevel: 'error',
    resolve: { alias: { '@': resolve(root, 'shared/src') } },
    build: { ssr: file, write: false },
  });
  const outputs = /** @type {import('vite').Rolldown.RolldownOutput} */ (result).output;
  const [{ code, moduleIds }] = outputs;
  return {
    module: await import(`data:text/javascript;base64,${Buffer.from(code).toString('base64')}`),
    dependencies: moduleIds,
  };
}
