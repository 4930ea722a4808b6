// @ts-check
/**
 * Checks that imports only point to lower floors, and that there are no circular imports between files or
 * rooms.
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
  // Typing into a form updates its store immediately.
  'agents/model/deep-patch.ts',
  // Decides whether the sidebar and the chat offer a knowledge base.
  'knowledge-base/build-gift.ts',
  'knowledge-base/use-kb-overview.ts',
];
/** The floors of `shared/src`, lowest first. A file may import from its own floor and from those below. */
const FLOORS = [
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
const DOMAINS = FLOORS[6] ?? [];
const TOP = ['main', 'renderer', 'shared', 'service', 'tools', 'tests'];

/** The floor of a file; null for host, service and tools. @param {string} file */
function floorOf(file) {
  const [top = '', , folder = ''] = relative(root, file).split('/');
  // Slot contents and test helpers may import everything.
  if (top === 'renderer' || /\/fill-slots\.ts$|\.test\.tsx?$|\/testing\//.test(file)) return FLOORS.length;
  return top === 'shared' ? FLOORS.findIndex((floor) => floor.includes(folder)) : null;
}

/** The room of a file within its domain: a subfolder, or a file beside the subfolders. @param {string} file */
function roomOf(file) {
  const [top = '', , domain = '', name = ''] = relative(root, file).split('/');
  return top === 'shared' && DOMAINS.includes(domain) ? `${domain}/${name}` : null;
}

const files = TOP.slice(0, 4)
  .flatMap((top) =>
    readdirSync(join(root, top), { recursive: true, encoding: 'utf8' }).map((name) => join(root, top, name)),
  )
  .filter((file) => /\.tsx?$/.test(file) && !file.endsWith('.d.ts'));
const known = new Set(files);

/** @param {string} from @param {string} target */
function find(from, target) {
  const base = target.startsWith('@/')
    ? join(shared, target.slice(2))
    : target.startsWith('.')
      ? resolve(dirname(from), target)
      : null;
  return (
    base &&
    ['', '.ts', '.tsx', '/index.ts', '/index.tsx'].map((end) => base + end).find((path) => known.has(path))
  );
}

const STATIC = /^(import|export)\s+(type\s)?(?:[^'";]*?\sfrom\s*)?['"]([^'"]+)['"]/gm;
/** @type {string[]} */ const problems = [];
/** @type {Map<string, string[]>} */ const graph = new Map();
for (const file of files) {
  const here = relative(root, file);
  const ownFloor = floorOf(file);
  const text = readFileSync(file, 'utf8');
  /** @type {string[]} */ const edges = [];
  for (const [, , isType, target = ''] of text.matchAll(STATIC)) {
    const found = find(file, target);
    if (!found) continue;
    const other = floorOf(found);
    const there = relative(root, found);
    if (ownFloor !== null && other !== null && other > ownFloor)
      problems.push(`${here} imports upwards from ${there}`);
    // Component tests run the local service in their own process.
    if (ownFloor !== null && other === null && !/\.test\.tsx?$|\/testing\//.test(file))
      problems.push(`${here} imports ${there}: the client knows neither host nor service`);
    if (!isType) edges.push(found);
  }
  graph.set(file, edges);
}

/** Slots, their contents and shared parts must cost nothing until they are rendered, so they may only import these files. */
const IN_SLOTS = /^shared\/src\/platform\/(slots|(lazy|later|shared)-part)\.tsx?$|\/slots\.ts$/;
for (const [file, edges] of graph) {
  if (!/\/((fill-)?slots|shared-parts)\.ts$/.test(file)) continue;
  for (const there of edges.map((to) => relative(root, to)))
    if (!IN_SLOTS.test(there))
      problems.push(`${relative(root, file)} loads ${there}: use lazyPart, laterPart or sharedPart`);
}

/** @type {Map<string, string>} file of the first screen → the one that imports it */ const atStart =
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
  const place = relative(shared, file);
  if (!roomOf(file) || /\b(store|slots)\.tsx?$|\/events\.ts$/.test(place) || ALLOWED_AT_START.includes(place))
    continue;
  problems.push(
    `${relative(root, by)} loads ${place} at every start: import it at first use, or as a lazyPart`,
  );
}

for (const name of readdirSync(shared)) {
  if (!FLOORS.flat().includes(name)) problems.push(`shared/src/${name} is none of the known folders`);
}

/** @param {Map<string, Iterable<string>>} arrows @param {string} what */
function reportCycles(arrows, what) {
  /** @type {Map<string, 'open' | 'done'>} */ const state = new Map();
  /** @param {string} place @param {string[]} trail */
  const visit = (place, trail) => {
    if (state.get(place) === 'done') return;
    if (state.get(place) === 'open') {
      problems.push(`circle of ${what}: ${[...trail.slice(trail.indexOf(place)), place].join(' → ')}`);
      return;
    }
    state.set(place, 'open');
    for (const next of arrows.get(place) ?? []) visit(next, [...trail, place]);
    state.set(place, 'done');
  };
  for (const place of arrows.keys()) visit(place, []);
}

/** @type {Map<string, Set<string>>} */ const rooms = new Map();
for (const [file, edges] of graph) {
  const from = floorOf(file) === FLOORS.length ? null : roomOf(file);
  if (!from) continue;
  const arrows = rooms.get(from) ?? new Set();
  rooms.set(from, arrows);
  for (const to of edges.map(roomOf)) if (to && to !== from) arrows.add(to);
}
reportCycles(rooms, 'rooms');
reportCycles(
  new Map([...graph].map(([file, edges]) => [relative(root, file), edges.map((to) => relative(root, to))])),
  'files',
);

for (const problem of problems) console.error(problem);
console.log(`imports: ${files.length} files, ${problems.length} problems`);
process.exit(problems.length ? 1 : 0);
