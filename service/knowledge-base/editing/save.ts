import type { World } from '../../core';
import { isBuilding } from '../build/start';
import { commit } from '../commit';
import { filesOf, fileText } from '../files';
import { kbRevisions } from '../seed';
import { headingIn } from '../write-changes';
import { diffRevision } from './diff-revision';
import failures from './failures.json?raw';
import type { EditSession, SimulatedOutcome, EditRequest } from './records';
import { rewritePage } from './rewrite';

/** Reasons for a refused change, used in turn. */
const FAILURES = JSON.parse(failures) as { reason: string; detail?: string }[];

/** Splits the text of a request into the quoted passage and the instruction. */
function parseRequest({ text }: EditRequest): { passage: string; instruction: string } {
  const lines = text.split('\n');
  const start = lines.findIndex((line) => line.startsWith('> '));
  const end = lines.findIndex((line, index) => index > start && !line.startsWith('> '));
  const passage = start < 0 ? [] : lines.slice(start, end < 0 ? undefined : end).map((line) => line.slice(2));
  const instruction = lines.filter((line) => !/^(?:> |【引用 |页面：)/.test(line));
  return { passage: passage.join('\n'), instruction: instruction.join('\n').trim() };
}

export interface Rewriting {
  path: string;
  markdown: string;
  isChanged: boolean;
}
/** What a request changes on its page; undefined when the page does not exist. */
export function rewriteRequested(world: World, owner: string, request: EditRequest): Rewriting | undefined {
  const page = filesOf(world, owner).find(({ path }) => path === request.page);
  if (!page) return undefined;
  const { passage, instruction } = parseRequest(request);
  const before = fileText(page);
  const markdown = rewritePage(before, passage, instruction, page.path.startsWith('/deliverables/'));
  return { path: page.path, markdown, isChanged: markdown !== before };
}

function changesFor(world: World, owner: string, request: EditRequest, outcome: SimulatedOutcome) {
  const rewriting = rewriteRequested(world, owner, request);
  if (!rewriting?.isChanged) return [];
  const change = { path: rewriting.path, content: rewriting.markdown };
  const extraPage = {
    path: `/wiki/补充说明 ${world.nextId('kb-extra-page')}.md`,
    content: '# 补充说明\n\n这一页由“两页”触发。\n',
  };
  return outcome === 'two pages' ? [change, extraPage] : [change];
}

const restoredSince = (world: World, { user_id, read_at }: EditSession): boolean =>
  world.ownedBy(kbRevisions, user_id).some((one) => one.kind.endsWith('_restore') && one.createdAt > read_at);

/**
 * Matches the requests that the buttons below a failed save send (`REQUESTS` in `role-runtime.ts`). They save the
 * last unsaved request again.
 */
const RETRY_TEXT = /^(?:继续保存|再试一次|把长期要求|继续修改)/;
/** The request to carry out: the given one, or the unsaved one that it refers to. */
export const requestMeant = ({ unsaved }: EditSession, request: EditRequest): EditRequest =>
  (RETRY_TEXT.test(request.text) && unsaved) || request;

/**
 * Saves the assistant's changes and returns the result. `outcome` is what to simulate, chosen by keywords in the request
 * (`turn-steps.ts`).
 */
export function save(
  world: World,
  session: EditSession,
  request: EditRequest,
  outcome: SimulatedOutcome,
): Record<string, unknown> {
  const { user_id } = session;
  if (outcome === 'nothing') return { status: 'noop' };
  if (isBuilding(world, user_id)) return { status: 'skipped' };
  if (restoredSince(world, session)) return { status: 'stale' };
  if (outcome === 'failure') return { status: 'failed', ...FAILURES[session.failures++ % FAILURES.length] };
  const changes = changesFor(world, user_id, request, outcome);
  const [first] = changes;
  const revision =
    first &&
    commit(world, user_id, {
      kind: 'file_update',
      summary: `对话修改了「${headingIn(first.content, first.path)}」`,
      changes,
    });
  if (!revision) return { status: 'noop' };
  return {
    status: 'committed',
    revisionId: revision.id,
    pages: revision.items.length,
    changes: diffRevision(world, revision),
  };
}
