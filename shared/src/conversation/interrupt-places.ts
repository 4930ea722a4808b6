import type { ChatMessage } from './types';

/** Marks the position of a question to the user in a status text: <interrupt index=0 />. */
const INTERRUPT_TAG_REGEX = /<interrupt\s+index=(\d+)\s*\/>/gi;

type Interrupts = ChatMessage['interrupts'];
export type TextOrInterrupt = { kind: 'text'; text: string } | { kind: 'interrupt'; displayIndex: number };

export function splitTextByInterruptTags(text: string): TextOrInterrupt[] {
  const parts: TextOrInterrupt[] = [];
  let from = 0;
  for (const match of text.matchAll(INTERRUPT_TAG_REGEX)) {
    if (match.index > from) parts.push({ kind: 'text', text: text.slice(from, match.index) });
    parts.push({ kind: 'interrupt', displayIndex: Number.parseInt(match[1] ?? '', 10) });
    from = match.index + match[0].length;
  }
  if (from < text.length) parts.push({ kind: 'text', text: text.slice(from) });
  return parts;
}

/** Converts a tag's index, which skips null entries, to a position in the list. */
export function resolveInterruptArrayIndex(interrupts: Interrupts, displayIndex: number): number | null {
  const positions = (interrupts ?? []).flatMap((entry, position) => (entry ? position : []));
  return positions[displayIndex] ?? null;
}

/** The positions of the questions that the status text shows. */
export function getStatusTaggedInterruptArrayIndices(interrupts: Interrupts, status = ''): Set<number> {
  const positions = splitTextByInterruptTags(status).map((part) =>
    part.kind === 'interrupt' ? resolveInterruptArrayIndex(interrupts, part.displayIndex) : null,
  );
  return new Set(positions.filter((position) => position !== null));
}

/** The `start_index` of a question that is answered now: the length of the text written since the previous question. */
export function startIndexOf({ message, interrupts }: ChatMessage, index: number): number {
  const earlier = (interrupts ?? []).slice(0, index);
  const previousPosition = earlier.reduce((sum, entry) => sum + (entry?.start_index ?? 0), 0);
  return (message?.length ?? 0) - previousPosition;
}
