import type { EditRow, ToolRow } from './row';

/** An item of the conversation: a row, or consecutive steps of the assistant. */
export type DisplayItem =
  | { kind: 'row'; key: string; row: EditRow }
  | { kind: 'process'; key: string; rows: ToolRow[] };

export function groupMessageRows(rows: readonly EditRow[]): DisplayItem[] {
  const items: DisplayItem[] = [];
  // The steps of the latest request already show that the assistant is thinking.
  const latest = rows.slice(rows.findLastIndex(({ kind }) => kind === 'user') + 1);
  const hasSteps = latest.some(({ kind }) => kind === 'tool');
  for (const row of rows) {
    const last = items.at(-1);
    if (row.kind === 'running' && hasSteps) continue;
    if (row.kind !== 'tool') items.push({ kind: 'row', key: row.key, row });
    else if (last?.kind === 'process') last.rows.push(row);
    else items.push({ kind: 'process', key: `process-${row.key}`, rows: [row] });
  }
  return items;
}

/** Whether the assistant's name is shown above the next item: once per answer. */
export const showAssistantLabelAfter = (before: DisplayItem | undefined): boolean =>
  !before || (before.kind === 'row' && before.row.kind !== 'assistant' && before.row.kind !== 'running');

interface ProcessSummary {
  failed: boolean;
  /** A step is running or the assistant is thinking. */
  live: boolean;
  /** Expanded by default. */
  open: boolean;
  label: string;
}
export function processSummaryOf(rows: readonly ToolRow[]): ProcessSummary {
  const running = rows.findLast(({ status }) => status === 'running');
  const isThinking = !running && rows.some(({ thinking }) => thinking);
  // Stopped steps do not count as failed.
  const failed = rows.some((row) => row.failed);
  const live = Boolean(running) || isThinking;
  const label = running ? running.title || '正在处理…' : isThinking ? '正在思考…' : '查看过程';
  return { failed, live, open: live || failed, label };
}
