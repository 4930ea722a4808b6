// @ts-check
/**
 * Checks that files import only from their own layer and lower ones, and that there are no circular imports
 * between files or between the subfolders of domains, and that tests wait safely.
 */
import { readdirSync, readFileSync } from 'node:fs';
import { dirname, join, relative, resolve } from 'node:path';
import { root } from './setup.mjs';

const shared = join(root, 'shared/src');
/** Everything that this file imports statically is loaded before the first render. */
const ENTRY = join(root, 'renderer/main.tsx');
/** Files of domains, other than stores and slots, that the first screen needs. Each of them delays every start. */
const ALLOWED_AT_START = [
  // Points and membership at the bottom of the sidebar.
  'credit/double11-promo.ts',
  'credit/member-type.ts',
  'credit/use-open-membership-center.ts',
  // Decides whether the sidebar and the chat offer a knowledge base.
  'knowledge-base/build-gift.ts',
  'knowledge-base/use-kb-overview.ts',
];
/** Files outside `core/http` that send requests: to read files and pictures, or without the client's session. */
const MAY_SEND = [
  'chat/window/bubble/files/open-upload.ts',
  'conversation/library/download.ts',
  'conversation/library/file-bytes.ts',
  'core/auth/backend-session.ts',
  'core/auth/site-journey.ts',
  'core/session/exchange-handoff-code.ts',
  'credit/centre/CreditPromoQrPreviewModal.tsx',
  'knowledge-base/report/read-report-file.ts',
  'platform/files/to-file.ts',
  'shell/sign-in/store/provider-sign-in.ts',
];
/** Calls of the platform's `fetch`, not of methods with that name. */
const SENDS =
  /(?<![.\w]|async )fetch\((?!request:)|new XMLHttpRequest|method: '(?:POST|PUT|PATCH|DELETE)'(?!\s*\|)/;
/** The layers of `shared/src`, lowest first. A file may import from its own layer and from lower ones. */
const LAYERS = [
  ['platform'],
  ['core'],
  ['routing'],
  ['design'],
  ['navigation'],
  ['conversation'],
  [
    'account',
    'agents',
    'audiences',
    'bgcheck',
    'credit',
    'feedback',
    'knowledge-base',
    'mailbox',
    'outreach',
    'prospects',
    'reports',
    'team',
  ],
  ['shell'],
  ['chat'],
  ['testing'],
];
const DOMAINS = LAYERS[6] ?? [];
const TOP = ['main', 'renderer', 'shared', 'service', 'tools', 'tests'];

/** Returns the index of a file's layer; null for host and service. @param {string} file */
function layerOf(file) {
  const [top = '', , folder = ''] = relative(root, file).split('/');
  // Slot contents and test helpers may import everything.
  if (top === 'renderer' || /\/fill-slots\.ts$|\.test\.tsx?$|\/testing\//.test(file)) return LAYERS.length;
  return top === 'shared' ? LAYERS.findIndex((layer) => layer.includes(folder)) : null;
}

/** Returns a file's subfolder in its domain, or the file itself if it is not in one; null outside domains. @param {string} file */
function subfolderOf(file) {
  const [top = '', , domain = '', name = ''] = relative(root, file).split('/');
  return top === 'shared' && DOMAINS.includes(domain) ? `${domain}/${name}` : null;
}

const files = TOP.slice(0, 4)
  .flatMap((top) =>
    readdirSync(join(root, top), { recursive: true, encoding: 'utf8' }).map((name) => join(root, top, name)),
  )
  .filter((file) => /\.tsx?$/.test(file) && !file.endsWith('.d.ts'));
const filePaths = new Set(files);

/** Returns the file that an import refers to, if it is one of ours. @param {string} from @param {string} target */
function resolveImport(from, target) {
  const base = target.startsWith('@/')
    ? join(shared, target.slice(2))
    : target.startsWith('.')
      ? resolve(dirname(from), target)
      : null;
  return (
    base &&
    ['', '.ts', '.tsx', '/index.ts', '/index.tsx']
      .map((end) => base + end)
      .find((path) => filePaths.has(path))
  );
}

/** Matches static imports and re-exports. */
const STATIC_IMPORT = /^(import|export)\s+(type\s)?(?:[^'";]*?\sfrom\s*)?['"]([^'"]+)['"]/gm;
/** @type {string[]} */ const problems = [];
/** @type {Map<string, string[]>} */ const graph = new Map();
for (const file of files) {
  const path = relative(root, file);
  const ownLayer = layerOf(file);
  const text = readFileSync(file, 'utf8');
  const inShared = relative(shared, file);
  if (
    SENDS.test(text) &&
    !/^\.\.|^core\/http\/|\.test\.tsx?$|^testing\//.test(inShared) &&
    !MAY_SEND.includes(inShared)
  )
    problems.push(`${path} sends a request of its own: use apiCall or sendChange`);
  /** @type {string[]} */ const edges = [];
  for (const [, , isType, target = ''] of text.matchAll(STATIC_IMPORT)) {
    const imported = resolveImport(file, target);
    if (!imported) continue;
    const otherLayer = layerOf(imported);
    const importedPath = relative(root, imported);
    if (ownLayer !== null && otherLayer !== null && otherLayer > ownLayer)
      problems.push(`${path} must not import the higher layer of ${importedPath}`);
    // Component tests run the local service in their own process.
    if (ownLayer !== null && otherLayer === null && !/\.test\.tsx?$|\/testing\//.test(file))
      problems.push(`${path} imports ${importedPath}: the client must not import host or service code`);
    if (!isType) edges.push(imported);
  }
  graph.set(file, edges);
}

/** Files that slots, their contents and shared parts may import; everything else must not load before it is rendered. */
const ALLOWED_IN_SLOTS = /^shared\/src\/platform\/(slots|(lazy|later|shared)-part)\.tsx?$|\/slots\.ts$/;
for (const [file, edges] of graph) {
  if (!/\/((fill-)?slots|shared-parts)\.ts$/.test(file)) continue;
  for (const there of edges.map((to) => relative(root, to)))
    if (!ALLOWED_IN_SLOTS.test(there))
      problems.push(`${relative(root, file)} loads ${there}: use lazyPart, laterPart or sharedPart`);
}

/** @type {Map<string, string>} each file loaded at the start → a file that imports it */ const atStart =
  new Map();
const queue = files.filter((file) => file === ENTRY || file.endsWith('/fill-slots.ts'));
for (const file of queue) {
  for (const to of graph.get(file) ?? []) {
    if (atStart.has(to)) continue;
    atStart.set(to, file);
    queue.push(to);
  }
}
for (const [file, by] of atStart) {
  const path = relative(shared, file);
  if (
    !subfolderOf(file) ||
    /\b(store|slots)\.tsx?$|\/events\.ts$/.test(path) ||
    ALLOWED_AT_START.includes(path)
  )
    continue;
  problems.push(
    `${relative(root, by)} loads ${path} at every start: import it at first use, or as a lazyPart`,
  );
}

for (const name of readdirSync(shared)) {
  if (!LAYERS.flat().includes(name)) problems.push(`shared/src/${name} is not listed in LAYERS`);
}

/** Waits that fail on some machines, with the reason. `retries.ts` repeats its steps, so it needs limits of its own. */
const REFUSED_WAITS = /** @type {const} */ ([
  [
    /\btimeout: |\b(test|vi)\.setTimeout\(|\.setDefault(Navigation)?Timeout\(|\btest\.slow\(|\bwaitFor\(.*\), [\d_]+\);|^\}, [\d_]+\);/m,
    'limits a wait: leave that to the configuration',
  ],
  [/\bact\(async .*\b(findBy|findAllBy|waitFor)/, 'waits for the page within act(), which stops its updates'],
]);
const walks = readdirSync(join(root, 'tests'), { recursive: true, encoding: 'utf8' });
for (const file of [...files, ...walks.map((name) => join(root, 'tests', name))]) {
  if (!/\.test\.tsx?$|\/tests\/(host|walks)\/.*(?<!retries)\.ts$/.test(file)) continue;
  const text = readFileSync(file, 'utf8');
  for (const [pattern, reason] of REFUSED_WAITS) {
    const [wait] = pattern.exec(text) ?? [];
    if (wait) problems.push(`${relative(root, file)} ${reason} ("${wait.trim()}")`);
  }
}

/** @param {Map<string, Iterable<string>>} arrows @param {string} what */
function reportCycles(arrows, what) {
  /** @type {Map<string, 'open' | 'done'>} */ const state = new Map();
  /** @param {string} node @param {string[]} trail */
  const visit = (node, trail) => {
    if (state.get(node) === 'done') return;
    if (state.get(node) === 'open') {
      problems.push(
        `circular imports between ${what}: ${[...trail.slice(trail.indexOf(node)), node].join(' → ')}`,
      );
      return;
    }
    state.set(node, 'open');
    for (const next of arrows.get(node) ?? []) visit(next, [...trail, node]);
    state.set(node, 'done');
  };
  for (const node of arrows.keys()) visit(node, []);
}

/** @type {Map<string, Set<string>>} */ const subfolders = new Map();
for (const [file, edges] of graph) {
  const from = layerOf(file) === LAYERS.length ? null : subfolderOf(file);
  if (!from) continue;
  const arrows = subfolders.get(from) ?? new Set();
  subfolders.set(from, arrows);
  for (const to of edges.map(subfolderOf)) if (to && to !== from) arrows.add(to);
}
reportCycles(subfolders, 'folders');
reportCycles(
  new Map([...graph].map(([file, edges]) => [relative(root, file), edges.map((to) => relative(root, to))])),
  'files',
);

for (const problem of problems) console.error(problem);
console.log(`imports: ${files.length} files, ${problems.length} problems`);
process.exit(problems.length ? 1 : 0);
