import type { ChatMessage } from './types';

/** Marks the position of a question to the user in a status text: <interrupt index=0 />. */
const INTERRUPT_TAG_REGEX = /<interrupt\s+index=(\d+)\s*\/>/gi;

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

const collectInterruptDisplayIndicesFromStatus = (status: string | undefined): Set<number> =>
  new Set(
    splitTextByInterruptTags(status ?? '').flatMap((part) =>
      part.kind === 'interrupt' ? [part.displayIndex] : [],
    ),
  );

/** Converts a tag's index, which skips null entries, to a position in the list. */
export function resolveInterruptArrayIndex(interrupts: Interrupts, displayIndex: number): number | null {
  const positions = (interrupts ?? []).flatMap((entry, position) => (entry ? position : []));
  return positions[displayIndex] ?? null;
}

export function getStatusTaggedInterruptArrayIndices(interrupts: Interrupts, status?: string): Set<number> {
  const positions = [...collectInterruptDisplayIndicesFromStatus(status)].map((index) =>
    resolveInterruptArrayIndex(interrupts, index),
  );
  return new Set(positions.filter((position) => position !== null));
}

/**
 * Returns the position of an answered question in the text, relative to the previous one: after everything
 * written by then.
 */
export const startIndexOf = ({ message, interrupts }: ChatMessage, index: number): number =>
  (interrupts ?? [])
    .slice(0, index)
    .reduce((rest, entry) => rest - (entry?.start_index ?? 0), message?.length ?? 0);
