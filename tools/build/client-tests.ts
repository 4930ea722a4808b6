import { readdirSync, readFileSync } from 'node:fs';
import { join } from 'node:path';

const REPLACES_MODULES = /vi\.(mock|resetModules|hoisted)\(/;

const project = (name: string, files: { isolate: boolean; include: string[]; exclude?: string[] }) => ({
  extends: true as const,
  test: { name, environment: 'jsdom', setupFiles: ['tools/build/client-test-setup.ts'], ...files },
});

/**
 * The projects of the client's unit tests. Creating a window takes longer than most test files, so the files
 * share one and reset its modules (`client-test-setup.ts`). Files that mock modules get a window of their
 * own, because mocks would affect the other files.
 */
export function clientTests(root: string) {
  const files = ['shared', 'renderer'].flatMap((folder) =>
    readdirSync(join(root, folder), { recursive: true, encoding: 'utf8' })
      .filter((name) => /\.test\.tsx?$/.test(name))
      .map((name) => `${folder}/${name.replaceAll('\\', '/')}`),
  );
  const isolated = files.filter((file) => REPLACES_MODULES.test(readFileSync(join(root, file), 'utf8')));
  return [
    project('client', {
      isolate: false,
      include: ['{shared,renderer}/**/*.test.{ts,tsx}'],
      exclude: isolated,
    }),
    project('client, own modules', { isolate: true, include: isolated }),
  ];
}
