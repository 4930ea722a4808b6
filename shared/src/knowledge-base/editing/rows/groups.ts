import type { EditRow, ToolRow } from './row';

/** An item of the conversation: a row, or consecutive calls of tools. */
export type DisplayItem =
  | { kind: 'row'; key: string; row: Exclude<EditRow, ToolRow> }
  | { kind: 'tools'; key: string; rows: ToolRow[] };

export function groupMessageRows(rows: readonly EditRow[]): DisplayItem[] {
  const items: DisplayItem[] = [];
  for (const row of rows) {
    const last = items.at(-1);
    if (row.kind !== 'tool') items.push({ kind: 'row', key: row.key, row });
    else if (last?.kind === 'tools') last.rows.push(row);
    else items.push({ kind: 'tools', key: `tools-${row.key}`, rows: [row] });
  }
  return items;
}

/** Whether an item of the assistant shows its name: only the first of consecutive ones does. */
export const showAssistantLabelAfter = (previous: DisplayItem | undefined): boolean =>
  !previous ||
  (previous.kind === 'row' && previous.row.kind !== 'assistant' && previous.row.kind !== 'thinking');

interface ToolSummary {
  label: string;
  /** A tool is running, or the assistant is thinking about the next one. */
  isLive: boolean;
  hasFailed: boolean;
}
export function processSummaryOf(rows: readonly ToolRow[]): ToolSummary {
  const running = rows.findLast(({ status }) => status === 'running');
  const isThinking = rows.some(({ thinking }) => thinking);
  return {
    label: running?.title ?? (isThinking ? '正在思考…' : '查看过程'),
    isLive: running !== undefined || isThinking,
    hasFailed: rows.some(({ status }) => status === 'failed'),
  };
}
