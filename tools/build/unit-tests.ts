const client = {
  folders: ['shared', 'renderer'],
  options: { environment: 'jsdom', setupFiles: ['tools/build/client-test-setup.ts'] },
};
const node = { folders: ['main', 'service', 'tools'], options: { environment: 'node' } };

/**
 * The projects of the unit tests. Creating a window and loading the modules takes longer than most test files,
 * so the files share a process, and those of the client also a window (`client-test-setup.ts`).
 */
export const unitTests = Object.entries({ client, node }).map(([name, { folders, options }]) => ({
  extends: true as const,
  test: {
    name,
    isolate: false,
    // Each screen leaves much garbage behind.
    execArgv: ['--max-semi-space-size=64', '--import', new URL('test-clock.mjs', import.meta.url).href],
    ...options,
    include: folders.map((folder) => `${folder}/**/*.test.{ts,tsx}`),
  },
}));
