import { getStatusTaggedInterruptArrayIndices } from '@/conversation/interrupt-places';
import { hasInterruptResumeValue } from '@/conversation/interrupts';
import type { ChatInterrupt, ChatMessage, ChatMessageAction } from '@/conversation/types';
import { listOrEmpty, numberOrZero, textOrEmpty } from '@/platform/read-value';
import { RESULT_KINDS, type ResultKind } from '../../../cards/results/kinds';

/** An item inside an answer's text. The key is stable and unique within the answer. */
export type AnswerItem = { key: string } & (
  | { kind: 'interrupt'; interruptIndex: number; payload: ChatInterrupt }
  | { kind: 'result'; action: ChatMessageAction }
);
type AnswerPart = AnswerItem | { kind: 'text'; key: string; text: string };

interface MessageAnchor {
  item: AnswerItem;
  /** Offset in the text. For answered questions relative to the previous question. */
  index: number;
}
interface AnswerItems {
  /** At the same position, items are shown in this order. */
  anchors: readonly MessageAnchor[];
  /** Open questions, after everything else. */
  tail: readonly AnswerItem[];
}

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
  for (const kind of Object.values<ResultKind>(RESULT_KINDS))
    for (const { key, action, index = action.index } of kind.find(answer))
      anchors.push({ item: { kind: 'result', key, action }, index });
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
    .toSorted((one, other) => one.offset - other.offset);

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
