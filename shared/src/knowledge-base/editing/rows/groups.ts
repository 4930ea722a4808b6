import type { EditRow, ToolRow } from './row';

/** What stands in the list: a row, or the steps that the assistant took one after the other. */
export type DisplayItem =
  | { kind: 'row'; key: string; row: EditRow }
  | { kind: 'process'; key: string; rows: ToolRow[] };

export function groupMessageRows(rows: readonly EditRow[]): DisplayItem[] {
  const items: DisplayItem[] = [];
  // The steps tell themselves that the assistant is thinking; those of an earlier request tell nothing of this one.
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

/** Whether the assistant's name stands above what follows: not twice within one answer. */
export const showAssistantLabelAfter = (before: DisplayItem | undefined): boolean =>
  !before || (before.kind === 'row' && before.row.kind !== 'assistant' && before.row.kind !== 'running');

interface ProcessSummary {
  failed: boolean;
  /** Something goes on. */
  live: boolean;
  /** It unfolds by itself. */
  open: boolean;
  label: string;
}
export function processSummaryOf(rows: readonly ToolRow[]): ProcessSummary {
  const running = rows.findLast(({ status }) => status === 'running');
  const isThinking = !running && rows.some(({ thinking }) => thinking);
  // A step that was stopped has not gone wrong.
  const failed = rows.some((row) => row.failed);
  const live = Boolean(running) || isThinking;
  const label = running ? running.title || '正在处理…' : isThinking ? '正在思考…' : '查看过程';
  return { failed, live, open: live || failed, label };
}
