import { trimmedText } from '@/platform/read-value';
import type { EditCommit } from '../journal/journal';
import { numberIn, textIn } from '../journal/read-event';
import type { CommitRow } from './row';

type CommitStyle = Pick<CommitRow, 'tone' | 'icon' | 'text'> & { action?: CommitRow['action'] };

const ACTION_LABELS: Record<NonNullable<CommitRow['action']>, string> = {
  save: '继续保存',
  retry: '再试一次',
  adjust: '调整要求',
  fix: '继续修改',
  'new-chat': '开新对话',
};
const NOT_SAVED = '这一轮没有保存';
const COMMIT_TEXT = new Map<string, CommitStyle>([
  ['committed', { tone: 'success', icon: 'check', text: '已保存到知识库' }],
  [
    'skipped',
    {
      tone: 'warning',
      icon: 'clock',
      text: '知识库正在整理，这一轮先不保存；整理结束后可以再试',
      action: 'save',
    },
  ],
  ['noop', { tone: 'neutral', icon: 'minus', text: '这一轮没有改动' }],
  [
    'stale',
    { tone: 'warning', icon: 'refresh', text: '内容在对话期间被更新过，请开新对话', action: 'new-chat' },
  ],
  ['aborted', { tone: 'neutral', icon: 'stop', text: NOT_SAVED, action: 'fix' }],
]);

type Failure = Pick<CommitStyle, 'text' | 'action'> & { hidesDetail?: boolean };
const SAVE_FAILED: Failure = { text: '保存失败，稍后重试', action: 'save', hidesDetail: true };
const COMMIT_FAILED_TEXT = new Map<string, Failure>([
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

function extraOf({ autoRetryOtherPage: other, autoRetryStopped }: EditCommit): string | null {
  if (other) return `保存问题在 ${other}，请到那一页继续修改`;
  return autoRetryStopped === true ? '自动修复 2 次仍未通过，请继续修改' : null;
}

/** The card that shows the result of saving. */
export function commitRowOf(commit: EditCommit): CommitRow {
  const status = textIn(commit.status) ?? 'failed';
  const reason = textIn(commit.reason);
  const isFailure = status === 'failed';
  const failure: Failure = COMMIT_FAILED_TEXT.get(reason ?? '') ?? {
    text: '保存没有通过检查',
    action: 'fix',
  };
  const { action = null, ...style }: CommitStyle = isFailure
    ? { tone: 'danger', icon: 'alert', text: failure.text, action: failure.action ?? null }
    : (COMMIT_TEXT.get(status) ?? { tone: 'neutral', icon: 'minus', text: NOT_SAVED });
  return {
    kind: 'commit',
    key: `commit-${commit.turn}-${commit.at ?? status}`,
    turn: commit.turn,
    status,
    reason,
    ...style,
    detail: isFailure && !failure.hidesDetail ? safeDetail(commit.detail) : null,
    extra: isFailure ? extraOf(commit) : null,
    action,
    actionLabel: action && ACTION_LABELS[action],
    changes: commit.changes ?? null,
    revisionId: textIn(commit.revisionId),
    pages: numberIn(commit.pages),
  };
}
