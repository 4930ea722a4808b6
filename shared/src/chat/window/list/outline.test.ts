/*
 * These tests pin down how chat messages become an outline: markdown is reduced to one plain line,
 * cut to a maximum length and grouped into turns, and the visible message ids then pick the active
 * turn. The last test covers the geometry that decides which rows count as visible.
 */
import { expect, test } from 'vitest';
import type { ChatMessage } from '@/conversation/types';
import {
  resolveChatOutlineActiveIndex,
  buildChatOutlineTurns,
  chatOutlinePlainText,
  truncateChatOutlineText,
} from './outline';
import { isOnScreen } from './use-update-visible-rows';

test.each([
  ['3 个客户', '个客户'],
  ['**重点** 是价格', '重点 是价格'],
  ['# 标题\n- 一\n2. 二', '标题 一 二'],
  ['见 [官网](https://a.example) 和 ![图](b.png)。', '见 官网 和 。'],
  ['前```js\nlet a;\n```后', '前 后'],
  ['a<b\nc>d　e', 'a d e'],
])('outline of %j', (text, plain) => expect(chatOutlinePlainText(text)).toBe(plain));

test('truncates texts after 200 characters', () => {
  expect(truncateChatOutlineText('字'.repeat(200))).toHaveLength(200);
  expect(truncateChatOutlineText('字'.repeat(250))).toBe(`${'字'.repeat(200)}…`);
});

// Message 1 comes before any question and 3 is an error, so neither joins a turn. Message 4 joins
// but has no text, which leaves the answer to 5.
test('groups a question with its answers and shows the first answer that has text', () => {
  const chat = [
    { id: 1, type: 'SYSTEM', message: '欢迎' },
    {
      id: 2,
      type: 'USER',
      message: '',
      files: [{ key: 'a', mime_type: 'image/png', origin_file_name: 'a' }],
    },
    { id: 3, type: 'ERROR', message: '出错' },
    { id: 4, type: 'SYSTEM', message: '' },
    { id: 5, type: 'SYSTEM', message: '找到 3 家' },
    { id: 6, type: 'USER', message: '' },
  ] as ChatMessage[];
  const turns = buildChatOutlineTurns(chat);
  expect(turns).toEqual([
    { key: '2', question: '（图片 / 附件）', answer: '找到 3 家', messageIds: ['2', '4', '5'] },
    { key: '6', question: '（无文字提问）', answer: '', messageIds: ['6'] },
  ]);
  // Ids 1 and 3 belong to no turn, so the last index is the fallback; without turns that gives -1.
  expect(resolveChatOutlineActiveIndex(turns, new Set(['4']))).toBe(0);
  expect(resolveChatOutlineActiveIndex(turns, new Set(['1', '3']))).toBe(1);
  expect(resolveChatOutlineActiveIndex([], new Set())).toBe(-1);
});

test('counts a long answer as visible while it fills the viewport', () => {
  const view = { top: 5000, height: 800 };
  // 800 px are in view, less than 8% of 40,000 (3200) but more than half the viewport (400).
  expect(isOnScreen({ start: 0, size: 40_000 }, view)).toBe(true);
  // Only 20 px are in view and 80 are needed; the next row shows 100.
  expect(isOnScreen({ start: 5780, size: 1000 }, view)).toBe(false);
  expect(isOnScreen({ start: 5700, size: 1000 }, view)).toBe(true);
  expect(isOnScreen({ start: 5800, size: 10 }, view)).toBe(false);
});
