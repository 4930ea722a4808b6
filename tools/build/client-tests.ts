import { readdirSync, readFileSync } from 'node:fs';
import { join } from 'node:path';

const REPLACES_MODULES = /vi\.(mock|resetModules|hoisted)\(/;

const project = (name: string, files: { isolate: boolean; include: string[]; exclude?: string[] }) => ({
  extends: true as const,
  test: { name, environment: 'jsdom', setupFiles: ['tools/build/client-test-setup.ts'], ...files },
});

/**
 * The client's unit tests. Starting a window takes longer than most of them, so test files share one and begin with modules
 * that are new (`client-test-setup.ts`). Replaced modules would stay replaced: files with some get a window of their own.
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
      isolate: false,
      include: ['{shared,renderer}/**/*.test.{ts,tsx}'],
      exclude: apart,
    }),
    project('client, own modules', { isolate: true, include: apart }),
  ];
}
