import { recordOrUndefined } from '../../api/result';
import { TURN_FAILED, WRITER_HELD } from '../error-texts';
import { textIn, type Fields } from '../journal/frames';

/** Texts for turns that did not end normally. */

const TURN_END_TEXT = new Map<unknown, string>([
  ['aborted', '已停止'],
  ['error', '这一轮出错了'],
  ['blocked', '对话已结束，请开新对话'],
  ['interrupted', '上次中断了'],
  ['forked', '已分叉'],
]);

/** Returns null if the turn has ended normally. */
export function noticeOfTurnEnd(data: Fields): string | null {
  const reason = recordOrUndefined(data['reason']);
  const text = TURN_END_TEXT.get(reason?.['kind']) ?? null;
  const message =
    reason?.['kind'] === 'error' && textIn(recordOrUndefined(reason['error'])?.['message'])?.trim();
  return message ? `${text}：${message}` : text;
}

/** The error of an attempt, which is at the end of its output; null if it did not fail. */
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
