// @ts-check
/** Imports go one way (renderer → domains → design → routing → core → platform) and never in a circle. */
import { readdirSync, readFileSync } from 'node:fs';
import { dirname, join, relative, resolve } from 'node:path';
import { root } from './setup.mjs';

const shared = join(root, 'shared/src');
const LOWER = ['platform', 'core', 'routing', 'design'];
const DOMAINS = [
  'shell',
  'chat',
  'prospects',
  'agents',
  'outreach',
  'knowledge-base',
  'audiences',
  'bgcheck',
  'credit',
  'team',
  'account',
];
const TOP = ['main', 'renderer', 'shared', 'service', 'tools', 'tests'];

/** How high a file stands; it may import from its own height and below. @param {string} file */
function height(file) {
  const [top = '', , domain = ''] = relative(root, file).split('/');
  if (top === 'renderer') return LOWER.length + 1;
  if (top !== 'shared') return null;
  const lower = LOWER.indexOf(domain);
  return lower >= 0 ? lower : LOWER.length;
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
  const own = height(file);
  const text = readFileSync(file, 'utf8');
  /** @type {string[]} */ const edges = [];
  for (const [, , isType, target = ''] of text.matchAll(STATIC)) {
    const found = find(file, target);
    if (!found) continue;
    const other = height(found);
    const there = relative(root, found);
    if (own !== null && other !== null && other > own) problems.push(`${here} imports upwards from ${there}`);
    // Component tests talk to the local service in their own process.
    if (own !== null && other === null && !/\.test\.tsx?$/.test(file))
      problems.push(`${here} imports ${there}: the client knows neither host nor service`);
    if (!isType) edges.push(found);
  }
  graph.set(file, edges);
}

for (const name of readdirSync(shared)) {
  if (![...LOWER, ...DOMAINS].includes(name))
    problems.push(`shared/src/${name} is none of the known folders`);
}

/** @type {Map<string, 'open' | 'done'>} */ const state = new Map();
/** @param {string} file @param {string[]} trail */
function visit(file, trail) {
  if (state.get(file) === 'done') return;
  if (state.get(file) === 'open') {
    const circle = [...trail.slice(trail.indexOf(file)), file].map((path) => relative(root, path));
    problems.push(`circle: ${circle.join(' → ')}`);
    return;
  }
  state.set(file, 'open');
  for (const next of graph.get(file) ?? []) visit(next, [...trail, file]);
  state.set(file, 'done');
}
for (const file of files) visit(file, []);

for (const problem of problems) console.error(problem);
console.log(`imports: ${files.length} files, ${problems.length} problems`);
process.exit(problems.length ? 1 : 0);
