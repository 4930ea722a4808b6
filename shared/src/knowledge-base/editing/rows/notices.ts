import { recordOrUndefined } from '../../api/result';
import { TURN_FAILED, WRITER_HELD } from '../error-texts';
import type { Fields } from '../journal/frames';
import { textIn } from '../journal/read-event';
import type { NoticeRow } from './row';

/** Texts for turns that did not end normally. */

const TURN_END_TEXT = new Map<unknown, Pick<NoticeRow, 'text' | 'tone'>>([
  ['aborted', { text: '已停止', tone: 'neutral' }],
  ['error', { text: '这一轮出错了', tone: 'danger' }],
  ['blocked', { text: '对话已结束，请开新对话', tone: 'warning' }],
  ['interrupted', { text: '上次中断了', tone: 'warning' }],
  ['forked', { text: '已分叉', tone: 'neutral' }],
]);

export function noticeOfTurnEnd(data: Fields): Pick<NoticeRow, 'text' | 'tone' | 'reason'> | null {
  const reason = recordOrUndefined(data['reason']);
  const kind = textIn(reason?.['kind']) ?? '';
  const notice = TURN_END_TEXT.get(kind);
  if (!notice) return null;
  const message = kind === 'error' && textIn(recordOrUndefined(reason?.['error'])?.['message'])?.trim();
  return { ...notice, text: message ? `${notice.text}：${message}` : notice.text, reason: kind };
}

/** The error of an attempt; null if it did not fail. */
export function attemptErrorText(data: Fields): string | null {
  const items = Array.isArray(data['stream']) ? data['stream'].map(recordOrUndefined) : [];
  const reason = items
    .filter((item) => item?.['type'] === 'chunk')
    .map((item) => recordOrUndefined(item?.['chunk']))
    .filter((chunk) => chunk?.['type'] === 'finish')
    .map((chunk) => recordOrUndefined(chunk?.['reason']))
    .find((entry) => entry?.['kind'] === 'error');
  if (!reason) return null;
  const error = recordOrUndefined(reason['error']);
  if ((error?.['code'] ?? reason['code']) === 'session_writer_held') return WRITER_HELD;
  const message = (textIn(error?.['message']) ?? textIn(reason['message']))?.trim();
  return message ? `${TURN_FAILED}（${message}）` : TURN_FAILED;
}
