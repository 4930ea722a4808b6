import { numberOrZero, trimmedText } from '@/platform/read-value';
import { textIn, type EditCommit } from '../journal/frames';
import type { CommitAction, CommitRow } from './row';

interface Outcome {
  text: string;
  action?: CommitAction;
  hidesDetail?: boolean;
}
const NOT_SAVED = '这一轮没有保存';
const COMMIT_TEXT = new Map<string, Outcome>([
  ['committed', { text: '已保存到知识库' }],
  ['skipped', { text: '知识库正在整理，这一轮先不保存；整理结束后可以再试', action: 'save' }],
  ['noop', { text: '这一轮没有改动' }],
  ['stale', { text: '内容在对话期间被更新过，请开新对话', action: 'new-chat' }],
  ['aborted', { text: NOT_SAVED, action: 'fix' }],
]);
const SAVE_FAILED: Outcome = { text: '保存失败，稍后重试', action: 'save', hidesDetail: true };
/** By the reason of a failure. */
const COMMIT_FAILED_TEXT = new Map<string, Outcome>([
  ['research_exposed', { text: '正文里有内部引用，不能写进页面', action: 'fix', hidesDetail: true }],
  ['directives_invalid', { text: '长期要求太长或太多', action: 'adjust' }],
  ['edit_file_invalid', { text: '档案文件不合格', action: 'retry' }],
  ['commit_failed', SAVE_FAILED],
  ['commit_timeout', SAVE_FAILED],
]);

/** Hides details that contain internal paths. */
function safeDetail(detail: unknown): string | null {
  const text = trimmedText(detail);
  return text && !text.includes('/research') && !text.includes('/src') ? text : null;
}

function adviceOf({ autoRetryOtherPage: other, autoRetryStopped }: EditCommit): string | null {
  if (other) return `保存问题在 ${other}，请到那一页继续修改`;
  return autoRetryStopped === true ? '自动修复 2 次仍未通过，请继续修改' : null;
}

/** The card that shows the result of saving. */
export function commitRowOf(commit: EditCommit, turn: number): CommitRow {
  const status = textIn(commit.status) ?? 'failed';
  const hasFailed = status === 'failed';
  const outcome: Outcome = hasFailed
    ? (COMMIT_FAILED_TEXT.get(commit.reason ?? '') ?? { text: '保存没有通过检查', action: 'fix' })
    : (COMMIT_TEXT.get(status) ?? { text: NOT_SAVED });
  return {
    kind: 'commit',
    key: `commit-${turn}-${commit.at ?? status}`,
    turn,
    status,
    text: outcome.text,
    detail: hasFailed && !outcome.hidesDetail ? safeDetail(commit.detail) : null,
    advice: hasFailed ? adviceOf(commit) : null,
    action: outcome.action ?? null,
    changes: commit.changes ?? null,
    revisionId: textIn(commit.revisionId),
    pageCount: numberOrZero(commit.pages),
  };
}
