import { MINUTE, SECOND } from '../../core/clock';
import type { EditAction, Question, SimulatedOutcome, Step, EditRequest } from './records';

/**
 * Builds the steps of a turn: a request with its answer. Keywords in the request select special cases, which the README of
 * `knowledge-base` lists.
 */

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
/** Time limit for answering a question. */
const ANSWER_TIMEOUT = 2 * MINUTE;

const step = (after: number, action: EditAction): Step => ({ after, action });

function toolSteps(callId: string, name: string, args: Record<string, unknown>): Step[] {
  return [
    step(400, { do: 'log', type: 'tool/call', data: { callId, name, arguments: JSON.stringify(args) } }),
    step(300, { do: 'log', type: 'tool/result', data: { toolCallId: callId } }),
  ];
}

function messageSteps(text: string, unsent: boolean): Step[] {
  const pieces = text.match(/.{1,6}/gsu) ?? [];
  const content = [{ type: 'text', text }];
  return [
    ...pieces.map((piece) => step(60, { do: 'write', text: piece })),
    step(60, { do: 'log', type: 'assistant/message', data: { content }, unsent }),
  ];
}

/** The steps after the optional question. */
function workSteps(request: EditRequest): Step[] {
  const { text, requestId } = request;
  const outcome: SimulatedOutcome = text.includes('只看看')
    ? 'nothing'
    : text.includes('失败')
      ? 'failure'
      : text.includes('两页')
        ? 'two pages'
        : 'page';
  const done =
    outcome === 'nothing' ? '看过了，这一页写得很清楚，没有改动。' : '改好了，你看看这样是否合适。';
  const save = step(100, { do: 'save', request, outcome });
  const end = step(100, { do: 'end' });
  return [
    ...toolSteps(`read-${requestId}`, 'kb_sandbox_read', { path: request.page }),
    ...(outcome === 'nothing'
      ? []
      : toolSteps(`write-${requestId}`, 'kb_sandbox_write', { path: request.page })),
    ...messageSteps(done, text.includes('漏一条')),
    ...(text.includes('晚一点') ? [end, { ...save, after: SECOND }] : [save, end]),
  ];
}

export const stepsFor = (request: EditRequest): Step[] => [
  step(300, { do: 'begin', request }),
  ...(request.text.includes('问我')
    ? [
        step(500, { do: 'ask', questions: QUESTIONS }),
        step(ANSWER_TIMEOUT, { do: 'expire', reason: 'timeout' }),
      ]
    : []),
  ...workSteps(request),
];
