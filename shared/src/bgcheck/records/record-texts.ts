import { formatUtcToLocal, readUtc } from '@/platform/time';
import type { BackgroundCheckRecord } from '../types';

const AVERAGE_BACKGROUND_CHECK_DURATION_MS = 120_000;

type StatusTone = 'success' | 'active' | 'warning' | 'danger' | 'pending' | 'muted';
interface StatusPill {
  label: string;
  tone: StatusTone;
}

const TASK_PILLS = new Map<string, StatusPill>([
  ['recognizing', { label: '识别中', tone: 'warning' }],
  ['awaiting_confirm', { label: '待确认', tone: 'warning' }],
]);
const PILLS = new Map<string, StatusPill>([
  ['succeeded', { label: '已完成', tone: 'success' }],
  ['running', { label: '进行中', tone: 'active' }],
  ['pending', { label: '排队中', tone: 'pending' }],
  ['failed', { label: '失败', tone: 'danger' }],
  ['canceled', { label: '已取消', tone: 'muted' }],
  ['skipped', { label: '已取消', tone: 'muted' }],
]);

/** The status of a record. An unconfirmed card task takes precedence over the company's own status. */
export const companyRecordStatusPill = ({ task_status, status }: BackgroundCheckRecord): StatusPill =>
  TASK_PILLS.get(task_status ?? '') ?? PILLS.get(status) ?? { label: status, tone: 'muted' };

const SOURCES = new Map([
  ['info', '查信息'],
  ['card', '上传名片'],
  ['sheet', '文件导入'],
  ['prospect', '潜客背调'],
]);

/** The domain, source and time of a record. */
export const companyRecordMeta = ({ domain, source, created_at }: BackgroundCheckRecord): string =>
  [domain?.trim(), SOURCES.get(source), formatUtcToLocal(created_at)].filter(Boolean).join(' · ');

/** The first letter or digit of the name, in any script. */
export function companyInitial(name: string): string {
  const [initial = '?'] = /[\p{L}\p{Nd}]/u.exec(name.toUpperCase()) ?? [];
  return initial;
}

interface CheckProgress {
  percent: number;
  label: string;
}

/** The estimated progress of a running check, between 4 and 96 percent. */
export function companyRecordProgress(
  { status, started_at }: BackgroundCheckRecord,
  now: number,
): CheckProgress | null {
  if (status !== 'running') return null;
  const start = readUtc(started_at);
  if (!start) return { percent: 4, label: '正在背调' };
  const elapsed = Math.max(0, now - start.getTime());
  const percent = Math.round((elapsed / AVERAGE_BACKGROUND_CHECK_DURATION_MS) * 100);
  const seconds = Math.ceil((AVERAGE_BACKGROUND_CHECK_DURATION_MS - elapsed) / 1000);
  return {
    percent: Math.min(96, Math.max(4, percent)),
    label: seconds > 0 ? `预计还需 ${seconds} 秒` : '即将完成',
  };
}
