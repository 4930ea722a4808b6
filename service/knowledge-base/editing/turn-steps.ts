import { MINUTE } from '../../core';
import { EXAMPLES } from './rewrite';
import type { Rewriting } from './save';
import questions from './questions.json?raw';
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

const QUESTIONS = JSON.parse(questions) as Question[];
/** Time limit for answering a question. */
const ANSWER_TIMEOUT = 2 * MINUTE;

const step = (after: number, action: EditAction): Step => ({ after, action });

function toolSteps(callId: string, name: string, args: Record<string, unknown>): Step[] {
  return [
    step(400, { do: 'log', type: 'tool/call', data: { callId, name, arguments: JSON.stringify(args) } }),
    step(300, { do: 'log', type: 'tool/result', data: { toolCallId: callId } }),
  ];
}

function messageSteps(text: string): Step[] {
  const pieces = text.match(/.{1,6}/gsu) ?? [];
  const content = [{ type: 'text', text }];
  return [
    ...pieces.map((piece) => step(60, { do: 'write', text: piece })),
    step(60, { do: 'log', type: 'assistant/message', data: { content } }),
  ];
}

function outcomeOf({ text }: EditRequest): SimulatedOutcome {
  if (text.includes('只看看')) return 'nothing';
  if (text.includes('失败')) return 'failure';
  return text.includes('两页') ? 'two pages' : 'page';
}

const ABILITIES = `这一页没有改动。这里是本地演示，只会这几种修改，而且页面上要有对应的内容：

${EXAMPLES.map((example) => `- ${example}`).join('\n')}

其他修改请选中原文，再说“改成「……」”，写上新的文字。`;

/** "补充认证与产能的具体数字": without a colon and the text, there is nothing to add. */
const ADDITION = /补[充一][^\n]*$/;
const QUESTION = `这一页没有改动。具体内容要由你提供，本地演示不会编造。写在冒号后面，比如：

- ${EXAMPLES.at(-1)}`;

/** The steps that answer a request and save the changes. */
export function answerSteps(
  { requestId, text }: EditRequest,
  rewriting: Rewriting | undefined,
  save: Extract<EditAction, { do: 'save' }>,
): Step[] {
  const writes = save.outcome !== 'nothing' && rewriting?.isChanged;
  const refusal = ADDITION.test(text) ? QUESTION : ABILITIES;
  const answer =
    save.outcome === 'nothing'
      ? '看过了，没有改动。'
      : rewriting?.isChanged
        ? '改好了，现在保存。'
        : rewriting
          ? refusal
          : '没有找到要改的页面，请先打开它。';
  return [
    ...(writes ? toolSteps(`write-${requestId}`, 'kb_sandbox_write', { path: rewriting.path }) : []),
    ...messageSteps(answer),
    step(100, save),
    step(100, { do: 'end' }),
  ];
}

export const stepsFor = (request: EditRequest): Step[] => [
  step(300, { do: 'begin', request }),
  ...(request.text.includes('问我')
    ? [step(500, { do: 'ask', questions: QUESTIONS }), step(ANSWER_TIMEOUT, { do: 'expire' })]
    : []),
  ...toolSteps(`read-${request.requestId}`, 'kb_sandbox_read', { path: request.page }),
  step(0, { do: 'answer', request, outcome: outcomeOf(request) }),
];
