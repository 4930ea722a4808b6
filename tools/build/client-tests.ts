import { readdirSync, readFileSync } from 'node:fs';
import { join } from 'node:path';

const REPLACES_MODULES = /vi\.(mock|resetModules|hoisted)\(/;

const project = (name: string, files: { isolate: boolean; include: string[]; exclude?: string[] }) => ({
  extends: true as const,
  test: { name, environment: 'jsdom', setupFiles: ['tools/build/client-test-setup.ts'], ...files },
});

/**
 * The client's unit tests. Loading the page and the client's modules takes longer than most tests, so test files share
 * them; those that replace modules, or load them anew for their first state, get their own. With `TESTS_APART` all do.
 */
export function clientTests(root: string) {
  const files = ['shared', 'renderer'].flatMap((folder) =>
    readdirSync(join(root, folder), { recursive: true, encoding: 'utf8' })
      .filter((name) => /\.test\.tsx?$/.test(name))
      .map((name) => `${folder}/${name.replaceAll('\\', '/')}`),
  );
  const apart = files.filter((file) => REPLACES_MODULES.test(readFileSync(join(root, file), 'utf8')));
  return [
    project('client', {
      isolate: Boolean(process.env['TESTS_APART']),
      include: ['{shared,renderer}/**/*.test.{ts,tsx}'],
      exclude: apart,
    }),
    project('client, own modules', { isolate: true, include: apart }),
  ];
}
