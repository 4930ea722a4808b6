import { textOrEmpty } from '@/platform/read-value';
import { getTendataTotalCount, resolveTendataCompanyName } from '@/design/values/customs-record';
import { formatUtcToLocal } from '@/platform/time';
import type { TendataMessageAction } from '@/conversation/types';

const FINISHED = '已完成';
const STOPPED = '已停止';

interface Times {
  updated_at?: string | undefined;
  created_at?: string | undefined;
}

/** Formats a time as "3-5 09:02" in local time; empty if it is invalid. */
const formatShortTime = (time: unknown): string =>
  formatUtcToLocal(textOrEmpty(time), 'mm-dd hh:MM').replace(/^0/, '').replace('-0', '-');

function finishedAt({ updated_at, created_at }: Times): string {
  const time = formatShortTime(textOrEmpty(updated_at) || created_at);
  return time && `完成于 ${time}`;
}

export function getReportLabel(key: string | undefined, name: string | undefined): string {
  if (name) return name;
  return key ? key.split('/').at(-1) || key : '报告正在生成中...';
}

/** Text of a result card. */
export interface CardText {
  title: string;
  /** Empty if the result has no status. */
  status: string;
  details: string[];
  /** How the status looks. "ended": the answer was interrupted, or the service has sent no status. */
  state: 'working' | 'done' | 'ended';
}

export function prospectListText(
  card: Times & { title?: unknown; status?: unknown },
  found: number,
): CardText {
  const status = textOrEmpty(card.status);
  const isFinished = status === FINISHED;
  return {
    title: textOrEmpty(card.title) || '潜客列表',
    // A list without a status will not change any more, but nothing tells whether it is complete: it looks ended.
    status: status || FINISHED,
    state: isFinished ? 'done' : status && status !== STOPPED ? 'working' : 'ended',
    details: [isFinished ? finishedAt(card) : '', found > 0 ? `已找到 ${found} 个客户` : ''],
  };
}

/** A company's card arrives when its analysis is complete. */
export function companyText(
  company: Times & { display_name?: string; title?: string; status?: string },
): CardText {
  const name = (company.display_name || company.title || '').trim() || 'AI 分析';
  const status = company.status?.trim() || FINISHED;
  return { title: `${name}的AI分析`, status, state: 'done', details: [finishedAt(company)] };
}

export function reportText(
  report: Times & {
    key?: string | undefined;
    name?: string | undefined;
    status?: string | undefined;
  },
  /** The answer ended before the report was complete; the written part can be read. */
  isInterrupted = false,
): CardText {
  const isFinished = Boolean(report.key);
  if (isInterrupted && !isFinished)
    return { title: report.name || '报告未写完', status: STOPPED, state: 'ended', details: [] };
  return {
    title: getReportLabel(report.key, report.name),
    status: report.status?.trim() || (isFinished ? FINISHED : '生成中…'),
    state: isFinished ? 'done' : 'working',
    details: [isFinished ? finishedAt(report) : ''],
  };
}

export const customsText = (action: TendataMessageAction): CardText => ({
  title: `${resolveTendataCompanyName(action)}的海关数据`,
  status: '',
  state: 'done',
  details: [`已查询到 ${getTendataTotalCount(action)} 条海关数据`],
});
