import { getStatusTaggedInterruptArrayIndices } from '@/conversation/interrupt-places';
import { hasInterruptResumeValue } from '@/conversation/interrupts';
import {
  extractChatCardActionFromMessage,
  extractCompanyBasicActionsFromMessage,
  extractTendataActionsFromMessage,
  extractReportActionFromMessage,
} from '@/conversation/results/actions';
import type {
  ChatCardMessageAction,
  ChatInterrupt,
  ChatMessage,
  ChatMessageAction,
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
const ORDER: Record<AnswerItem['kind'], number> = {
  interrupt: 0,
  report: 1,
  chat_card: 2,
  company_basic: 3,
  tendata: 4,
};

type Answer = Pick<ChatMessage, 'actions'>;
/** How the results of each type are placed in an answer. */
const PLACE_RESULTS: Record<ChatMessageAction['type'], (answer: Answer) => MessageAnchor[]> = {
  report(answer) {
    const report = extractReportActionFromMessage(answer);
    // A finished report is at the end of the answer; an unfinished one stays where it was started.
    const index = report?.key ? Infinity : (report?.index ?? 0);
    return report ? [{ item: { kind: 'report', key: 'report', action: report }, index }] : [];
  },
  chat_card(answer) {
    const card = extractChatCardActionFromMessage(answer);
    return card ? [{ item: { kind: 'chat_card', key: 'chat_card', action: card }, index: card.index }] : [];
  },
  company_basic: (answer) =>
    extractCompanyBasicActionsFromMessage(answer).map((action) => ({
      item: { kind: 'company_basic', key: `company-${action.companyBasic.id}`, action },
      index: action.index,
    })),
  tendata: (answer) =>
    extractTendataActionsFromMessage(answer).map((action, index) => ({
      item: { kind: 'tendata', key: `customs-${index}`, action },
      index: action.index,
    })),
};

/** Reads the items of an answer. `buildMessageWithInterruptsNodes` calculates their positions in the current text. */
export function readAnswerItems(
  rawActions: ChatMessage['actions'] | null,
  interrupts: ChatMessage['interrupts'] | null,
  status: unknown,
): AnswerItems {
  const anchors: MessageAnchor[] = [];
  const tail: AnswerItem[] = [];

  // Questions named in the status text are shown in the timeline instead.
  const inStatus = getStatusTaggedInterruptArrayIndices([...listOrEmpty(interrupts)], textOrEmpty(status));
  for (const [interruptIndex, payload] of listOrEmpty(interrupts).entries()) {
    if (!payload || inStatus.has(interruptIndex)) continue;
    const item = { kind: 'interrupt', key: `interrupt-${interruptIndex}`, interruptIndex, payload } as const;
    if (hasInterruptResumeValue(payload)) anchors.push({ item, index: numberOrZero(payload.start_index) });
    else tail.push(item);
  }

  const answer = { actions: [...listOrEmpty(rawActions)] };
  return { anchors: [...anchors, ...Object.values(PLACE_RESULTS).flatMap((place) => place(answer))], tail };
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
    .toSorted((one, other) => one.offset - other.offset || ORDER[one.item.kind] - ORDER[other.item.kind]);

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
