import { MINUTE, SECOND } from '../../core/clock';
import type { Act, Question, Saving, Step, Wish } from './records';

/** What the assistant does about a wish. A few words in it choose something else than a plain change. */

export const TOOLS = [
  { wireName: 'kb_sandbox_read', title: '正在阅读知识库内容', kind: 'read' },
  { wireName: 'kb_search', title: '正在检索知识库', kind: 'search' },
  { wireName: 'kb_sandbox_write', title: '正在写知识库内容', kind: 'edit' },
  { wireName: 'ask_user_question', title: '正在向你确认', kind: 'other' },
];

const QUESTIONS: Question[] = [
  {
    id: 'length',
    header: '篇幅',
    question: '改到多长合适？',
    options: [{ label: '一句话', description: '只留最要紧的' }, { label: '两三句话' }],
  },
  {
    id: 'keep',
    header: '保留内容',
    question: '哪些内容一定要留下？',
    multiSelect: true,
    options: [{ label: '数字' }, { label: '认证' }, { label: '联系方式' }],
  },
];
/** How long a question waits for its answer. */
const PATIENCE = 2 * MINUTE;

const step = (after: number, act: Act): Step => ({ after, act });

function usingTool(callId: string, name: string, args: Record<string, unknown>): Step[] {
  return [
    step(400, { do: 'log', type: 'tool/call', data: { callId, name, arguments: JSON.stringify(args) } }),
    step(300, { do: 'log', type: 'tool/result', data: { toolCallId: callId } }),
  ];
}

function saying(text: string, unsent: boolean): Step[] {
  const pieces = text.match(/.{1,6}/gsu) ?? [];
  const content = [{ type: 'text', text }];
  return [
    ...pieces.map((piece) => step(60, { do: 'write', text: piece })),
    step(60, { do: 'log', type: 'assistant/message', data: { content }, unsent }),
  ];
}

/** Everything from the answer of a question on, or from the beginning where there is none. */
function working(wish: Wish): Step[] {
  const { text, requestId } = wish;
  const how: Saving = text.includes('只看看')
    ? 'nothing'
    : text.includes('失败')
      ? 'failure'
      : text.includes('两页')
        ? 'two pages'
        : 'page';
  const done = how === 'nothing' ? '看过了，这一页写得很清楚，没有改动。' : '改好了，你看看这样是否合适。';
  const save = step(100, { do: 'save', wish, how });
  const end = step(100, { do: 'end' });
  return [
    ...usingTool(`read-${requestId}`, 'kb_sandbox_read', { path: wish.page }),
    ...(how === 'nothing' ? [] : usingTool(`write-${requestId}`, 'kb_sandbox_write', { path: wish.page })),
    ...saying(done, text.includes('漏一条')),
    ...(text.includes('晚一点') ? [end, { ...save, after: SECOND }] : [save, end]),
  ];
}

export const turnFor = (wish: Wish): Step[] => [
  step(300, { do: 'begin', wish }),
  ...(wish.text.includes('问我')
    ? [step(500, { do: 'ask', questions: QUESTIONS }), step(PATIENCE, { do: 'give up', reason: 'timeout' })]
    : []),
  ...working(wish),
];
