import {
  extractChatCardActionFromMessage,
  extractCompanyBasicActionsFromMessage,
  extractTendataActionsFromMessage,
  parseMessageAction,
} from '@/conversation/results/actions';
import { getStatusTaggedInterruptArrayIndices } from '@/conversation/interrupt-places';
import { hasInterruptResumeValue } from '@/conversation/interrupts';
import type {
  ChatCardMessageAction,
  ChatInterrupt,
  ChatMessage,
  CompanyBasicMessageAction,
  ReportMessageAction,
  TendataMessageAction,
} from '@/conversation/types';
import { listOrEmpty, numberOrZero, textOrEmpty } from '@/platform/read-value';

/** An item inside an answer's text. The key is stable and unique within the answer. */
export type AnswerItem = { key: string } & (
  | { kind: 'interrupt'; interruptIndex: number; payload: ChatInterrupt }
  | { kind: 'report'; action: ReportMessageAction }
  | { kind: 'chat_card'; action: ChatCardMessageAction }
  | { kind: 'company_basic'; action: CompanyBasicMessageAction }
  | { kind: 'tendata'; action: TendataMessageAction }
);
type AnswerPart = AnswerItem | { kind: 'text'; key: string; text: string };

interface MessageAnchor {
  item: AnswerItem;
  /** Offset in the text. For answered questions relative to the previous question. */
  index: number;
}
interface AnswerItems {
  anchors: readonly MessageAnchor[];
  /** Open questions, after everything else. */
  tail: readonly AnswerItem[];
}

/** Order of items at the same position. */
const ORDER: readonly AnswerItem['kind'][] = ['interrupt', 'report', 'chat_card', 'company_basic', 'tendata'];

function findReport(actions: readonly string[]): ReportMessageAction | undefined {
  for (const text of actions) {
    const action = parseMessageAction(text);
    if (action?.type === 'report') return action;
  }
  return undefined;
}

/** Reads the items of an answer. `buildMessageWithInterruptsNodes` calculates their positions in the current text. */
export function readAnswerItems(
  rawActions: ChatMessage['actions'] | null,
  interrupts: ChatMessage['interrupts'] | null,
  status: unknown,
): AnswerItems {
  const message = { actions: [...listOrEmpty(rawActions)] };
  const anchors: MessageAnchor[] = [];
  const tail: AnswerItem[] = [];
  const add = (item: AnswerItem, index: number) => anchors.push({ item, index });

  // Questions named in the status text are shown in the timeline instead.
  const inStatus = getStatusTaggedInterruptArrayIndices([...listOrEmpty(interrupts)], textOrEmpty(status));
  for (const [interruptIndex, payload] of listOrEmpty(interrupts).entries()) {
    if (!payload || inStatus.has(interruptIndex)) continue;
    const item = { kind: 'interrupt', key: `interrupt-${interruptIndex}`, interruptIndex, payload } as const;
    if (hasInterruptResumeValue(payload)) add(item, numberOrZero(payload.start_index));
    else tail.push(item);
  }

  const report = findReport(message.actions);
  // A finished report is at the end of the answer; an unfinished one stays where it was started.
  if (report) add({ kind: 'report', key: 'report', action: report }, report.key ? Infinity : report.index);
  const card = extractChatCardActionFromMessage(message);
  if (card) add({ kind: 'chat_card', key: 'chat_card', action: card }, card.index);
  for (const action of extractCompanyBasicActionsFromMessage(message)) {
    add({ kind: 'company_basic', key: `company-${action.companyBasic.id}`, action }, action.index);
  }
  for (const [index, action] of extractTendataActionsFromMessage(message).entries()) {
    add({ kind: 'tendata', key: `customs-${index}`, action }, action.index);
  }
  return { anchors, tail };
}

/**
 * Splits a text at its anchors. The key of each piece comes from the item before it, so a card that moves
 * with the end of a growing answer does not remount the text above it.
 */
export function buildMessageWithInterruptsNodes({ anchors, tail }: AnswerItems, text: string): AnswerPart[] {
  const clampIndex = (index: number): number => Math.max(0, Math.min(index, text.length));
  let afterQuestion = 0;
  const placed = anchors
    .map(({ item, index }) => {
      if (item.kind !== 'interrupt') return { item, offset: clampIndex(index) };
      afterQuestion = clampIndex(afterQuestion + index);
      return { item, offset: afterQuestion };
    })
    .toSorted(
      (one, other) =>
        one.offset - other.offset || ORDER.indexOf(one.item.kind) - ORDER.indexOf(other.item.kind),
    );

  const parts: AnswerPart[] = [];
  let from = 0;
  let previousKey = 'start';
  const addText = (to: number) => {
    if (to > from) parts.push({ kind: 'text', key: `after-${previousKey}`, text: text.slice(from, to) });
    from = to;
  };
  for (const { item, offset } of placed) {
    addText(offset);
    parts.push(item);
    previousKey = item.key;
  }
  addText(text.length);
  return [...parts, ...tail];
}
