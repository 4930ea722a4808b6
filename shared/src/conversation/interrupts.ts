import type { ChatInterrupt, ChatMessage, ComposerInterrupt, MessageId } from './types';

/** Marks in a status text where the assistant stopped to ask: <interrupt index=0 />. */
export const INTERRUPT_TAG_REGEX = /<interrupt\s+index=(\d+)\s*\/>/gi;

type Interrupts = ChatMessage['interrupts'];
export type StatusPart = { kind: 'text'; text: string } | { kind: 'interrupt'; displayIndex: number };

export function splitTextByInterruptTags(text: string): StatusPart[] {
  const parts: StatusPart[] = [];
  let from = 0;
  for (const match of text.matchAll(INTERRUPT_TAG_REGEX)) {
    if (match.index > from) parts.push({ kind: 'text', text: text.slice(from, match.index) });
    parts.push({ kind: 'interrupt', displayIndex: Number.parseInt(match[1] ?? '', 10) });
    from = match.index + match[0].length;
  }
  if (from < text.length) parts.push({ kind: 'text', text: text.slice(from) });
  return parts;
}

export const collectInterruptDisplayIndicesFromStatus = (status: string | undefined): Set<number> =>
  new Set(
    splitTextByInterruptTags(status ?? '').flatMap((part) =>
      part.kind === 'interrupt' ? [part.displayIndex] : [],
    ),
  );

/** Tags count only the entries that are there; screens work with positions in the list. */
export function resolveInterruptArrayIndex(interrupts: Interrupts, displayIndex: number): number | null {
  let seen = -1;
  const position = (interrupts ?? []).findIndex((entry) => {
    if (entry) seen += 1;
    return entry !== null && seen === displayIndex;
  });
  return position < 0 ? null : position;
}

export const hasInterruptResumeValue = (interrupt: ChatInterrupt | null | undefined): boolean =>
  interrupt?.resume_value?.type !== undefined && interrupt.resume_value.type !== null;

export function getStatusTaggedInterruptArrayIndices(interrupts: Interrupts, status?: string): Set<number> {
  const positions = [...collectInterruptDisplayIndicesFromStatus(status)].map((index) =>
    resolveInterruptArrayIndex(interrupts, index),
  );
  return new Set(positions.filter((position) => position !== null));
}

export const getStatusRenderedInterruptArrayIndices = (
  interrupts: Interrupts,
  status?: string,
): Set<number> =>
  new Set(
    [...getStatusTaggedInterruptArrayIndices(interrupts, status)].filter((position) =>
      hasInterruptResumeValue(interrupts?.[position]),
    ),
  );

/** Where an answered question stands in the text, counted from the one before it: behind all that was written by then. */
export const startIndexOf = ({ message, interrupts }: ChatMessage, index: number): number =>
  (interrupts ?? [])
    .slice(0, index)
    .reduce((rest, entry) => rest - (entry?.start_index ?? 0), message?.length ?? 0);

export const findLastSystemMessage = (messages: readonly ChatMessage[]): ChatMessage | null =>
  messages.findLast((message) => message.type === 'SYSTEM') ?? null;

/** The last open question of the last answer; older answers are never asked again. */
export function findComposerInterrupt(messages: readonly ChatMessage[]): ComposerInterrupt | null {
  const message = findLastSystemMessage(messages);
  const interrupts = message?.interrupts ?? [];
  const interruptIndex = interrupts.findLastIndex((entry) => entry && !hasInterruptResumeValue(entry));
  const payload = interrupts[interruptIndex];
  if (!message || !payload) return null;
  return { messageId: message.id, chatId: message.chat_id ?? 0, interruptIndex, payload };
}

export const isComposerInterruptHostMessage = (
  interrupt: ComposerInterrupt | null | undefined,
  messageId: MessageId,
): boolean => !!interrupt && String(interrupt.messageId) === String(messageId);
