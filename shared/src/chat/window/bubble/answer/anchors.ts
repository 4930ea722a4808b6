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
import { listOf, numberOf, textOf } from '@/platform/text-of';

/** What stands inside an answer's text. The key tells it from its neighbours for as long as the answer lives. */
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
  /** Offset in the text. An answered question counts from the question before it. */
  index: number;
}
interface AnswerItems {
  anchors: readonly MessageAnchor[];
  /** Open questions stand behind everything. */
  tail: readonly AnswerItem[];
}

/** At the same place: questions, the report, the list of prospects, companies, customs records. */
const ORDER: readonly AnswerItem['kind'][] = ['interrupt', 'report', 'chat_card', 'company_basic', 'tendata'];

function findReport(actions: readonly string[]): ReportMessageAction | undefined {
  for (const text of actions) {
    const action = parseMessageAction(text);
    if (action?.type === 'report') return action;
  }
  return undefined;
}

/** Reads what belongs into an answer; its place is worked out for each text by `buildMessageWithInterruptsNodes`. */
export function readAnswerItems(
  written: ChatMessage['actions'] | null,
  interrupts: ChatMessage['interrupts'] | null,
  status: unknown,
): AnswerItems {
  const message = { actions: [...listOf(written)] };
  const anchors: MessageAnchor[] = [];
  const tail: AnswerItem[] = [];
  const add = (item: AnswerItem, index: number) => anchors.push({ item, index });

  // Those that the status text names are drawn among the working steps.
  const inStatus = getStatusTaggedInterruptArrayIndices([...listOf(interrupts)], textOf(status));
  for (const [interruptIndex, payload] of listOf(interrupts).entries()) {
    if (!payload || inStatus.has(interruptIndex)) continue;
    const item = { kind: 'interrupt', key: `interrupt-${interruptIndex}`, interruptIndex, payload } as const;
    if (hasInterruptResumeValue(payload)) add(item, numberOf(payload.start_index));
    else tail.push(item);
  }

  const report = findReport(message.actions);
  // A finished report closes the answer; one that is being written stands where it was begun.
  if (report) add({ kind: 'report', key: 'report', action: report }, report.key ? Infinity : report.index);
  const card = extractChatCardActionFromMessage(message);
  if (card) add({ kind: 'chat_card', key: 'chat_card', action: card }, card.index);
  for (const action of extractCompanyBasicActionsFromMessage(message)) {
    add({ kind: 'company_basic', key: `company-${action.companyBasic.id}`, action }, action.index);
  }
  for (const [at, action] of extractTendataActionsFromMessage(message).entries()) {
    add({ kind: 'tendata', key: `customs-${at}`, action }, action.index);
  }
  return { anchors, tail };
}

/**
 * Cuts a text at its anchors. Each piece takes its key from what stands before it: a card that travels with the end
 * of a growing answer leaves the text above it alone.
 */
export function buildMessageWithInterruptsNodes({ anchors, tail }: AnswerItems, text: string): AnswerPart[] {
  const within = (index: number): number => Math.max(0, Math.min(index, text.length));
  let afterQuestion = 0;
  const placed = anchors
    .map(({ item, index }) => {
      if (item.kind !== 'interrupt') return { item, at: within(index) };
      afterQuestion = within(afterQuestion + index);
      return { item, at: afterQuestion };
    })
    .toSorted(
      (one, other) => one.at - other.at || ORDER.indexOf(one.item.kind) - ORDER.indexOf(other.item.kind),
    );

  const parts: AnswerPart[] = [];
  let from = 0;
  let before = 'start';
  const write = (to: number) => {
    if (to > from) parts.push({ kind: 'text', key: `after-${before}`, text: text.slice(from, to) });
    from = to;
  };
  for (const { item, at } of placed) {
    write(at);
    parts.push(item);
    before = item.key;
  }
  write(text.length);
  return [...parts, ...tail];
}
