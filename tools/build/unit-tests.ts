import { readdirSync, readFileSync } from 'node:fs';
import { join } from 'node:path';

const REPLACES_MODULES = /vi\.(mock|resetModules|hoisted)\(/;

const client = {
  folders: ['shared', 'renderer'],
  options: { environment: 'jsdom', setupFiles: ['tools/build/client-test-setup.ts'] },
};
const node = { folders: ['main', 'service', 'tools'], options: { environment: 'node' } };

/**
 * The projects of the unit tests. Creating a window and loading the modules takes longer than most test files,
 * so the files share a process, and those of the client also a window (`client-test-setup.ts`). Files that mock
 * modules get a process of their own, because mocks would affect the other files.
 */
export const unitTests = (root: string) =>
  Object.entries({ client, node }).flatMap(([name, { folders, options }]) => {
    const files = folders.flatMap((folder) =>
      readdirSync(join(root, folder), { recursive: true, encoding: 'utf8' })
        .filter((file) => /\.test\.tsx?$/.test(file))
        .map((file) => `${folder}/${file.replaceAll('\\', '/')}`),
    );
    const isolated = files.filter((file) => REPLACES_MODULES.test(readFileSync(join(root, file), 'utf8')));
    const project = (projectName: string, selection: { include: string[]; exclude?: string[] }) => ({
      extends: true as const,
      test: { name: projectName, isolate: !selection.exclude, ...options, ...selection },
    });
    return [
      project(name, { include: folders.map((folder) => `${folder}/**/*.test.{ts,tsx}`), exclude: isolated }),
      project(`${name}, own modules`, { include: isolated }),
    ];
  });
