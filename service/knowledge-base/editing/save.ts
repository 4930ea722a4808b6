import type { World } from '../../core/world';
import { isBuilding } from '../build/start';
import { commit } from '../commit';
import { filesOf, textOf } from '../files';
import { kbRevisions } from '../seed';
import { headingIn, type KbChange } from '../write';
import { differencesOf } from './differences';
import type { EditSession, Saving, Wish } from './records';
import { rewritten } from './rewrite';

/** Why a change was not accepted; each time the next one. */
const FAILURES = [
  { reason: 'research_exposed' },
  { reason: 'directives_invalid', detail: '长期要求最多 20 条' },
  { reason: 'edit_file_invalid', detail: '缺少「我们是谁」一节' },
  { reason: 'commit_failed' },
  { reason: 'commit_timeout' },
  { reason: 'link_broken', detail: '有一个链接打不开', autoRetryStopped: true },
  { reason: 'link_broken', autoRetryOtherPage: '交付与服务/售后' },
];

/** What was quoted of a page, and what is wanted; requests carry both in one text. */
function readWish({ text }: Wish): { passage: string; wish: string } {
  const lines = text.split('\n');
  const start = lines.findIndex((line) => line.startsWith('> '));
  const end = lines.findIndex((line, at) => at > start && !line.startsWith('> '));
  const passage = start < 0 ? [] : lines.slice(start, end < 0 ? undefined : end).map((line) => line.slice(2));
  const wish = lines.filter((line) => !/^(?:> |【引用 |页面：)/.test(line));
  return { passage: passage.join('\n'), wish: wish.join('\n').trim() };
}

function changesFor(world: World, owner: string, wish: Wish, how: Saving): KbChange[] {
  const page = filesOf(world, owner).find(({ path }) => path === wish.page);
  if (!page) return [];
  const { passage, wish: wanted } = readWish(wish);
  const change = { path: page.path, content: rewritten(textOf(page), passage, wanted) };
  const more = {
    path: `/wiki/补充说明 ${world.nextId('kb-extra-page')}.md`,
    content: `# 补充说明\n\n${wanted}\n`,
  };
  return how === 'two pages' ? [change, more] : [change];
}

const restoredSince = (world: World, { user_id, read_at }: EditSession): boolean =>
  world
    .get(kbRevisions)
    .some((one) => one.user_id === user_id && one.kind.endsWith('_restore') && one.createdAt > read_at);

/** The requests that go on with the one before, as the client's buttons word them. */
const GOES_ON = /^(?:继续保存|再试一次|把长期要求|继续修改)/;

/** Saves what a turn has changed, and tells how that went. */
export function save(world: World, session: EditSession, wish: Wish, how: Saving): Record<string, unknown> {
  const meant = (GOES_ON.test(wish.text) && session.unsaved) || wish;
  const result = tryToSave(world, session, meant, how);
  session.unsaved = result['status'] === 'committed' ? null : meant;
  return result;
}

function tryToSave(world: World, session: EditSession, wish: Wish, how: Saving): Record<string, unknown> {
  const { user_id } = session;
  if (how === 'nothing') return { status: 'noop' };
  if (isBuilding(world, user_id)) return { status: 'skipped' };
  if (restoredSince(world, session)) return { status: 'stale' };
  if (how === 'failure') return { status: 'failed', ...FAILURES[session.failures++ % FAILURES.length] };
  const changes = changesFor(world, user_id, wish, how);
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
    changes: differencesOf(world, revision),
  };
}
