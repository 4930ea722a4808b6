/*
 * Translates the mode, stage and status strings of a build into display texts, tones and icons.
 * The lookups are tables keyed by plain strings: null becomes the empty key, which no table holds,
 * and ends at the same fallback as an unknown value. A value newly sent by the service therefore
 * shows a default text until it is added here. The no-op flag is tested before the status, because
 * a build that found nothing new can still be reported as succeeded.
 */
import type { KbTask } from '../api/records';
import { isKbTaskInProgress } from '../api/task-state';
import type { KbIconName, KbTone } from '../kit';

/** Labels for builds and their states. */

/** Notice shown when the user has left the page before the build was refused. */
export const buildRefusedText = (reason: string): string => `企业档案没有开始整理：${reason}`;

const STAGE_LABELS: Record<string, string> = {
  created: '准备中',
  queued: '排队中',
  starting: '启动运行时',
  preparing: '准备资料',
  collect: '读官网',
  build: '读官网',
  enrich: '整理资料',
  publish: '整理资料',
  synthesize: '写业务档案',
  done: '完成',
};
/**
 * The table's text for "collect" names the website, which would be wrong for uploads, so this pair
 * is handled first. The mode matters for no other stage.
 */
export const buildStageLabel = (stage?: string | null, mode?: string | null): string =>
  stage === 'collect' && mode === 'enrich' ? '上传资料' : (STAGE_LABELS[stage ?? ''] ?? '准备中');

const BUILD_MODE_LABELS: Record<string, string> = {
  build: '读官网',
  fast: '快速整理',
  deep: '深度整理',
  enrich: '上传资料',
  file_update: '修改文件',
  file_delete: '删除文件',
  file_restore: '恢复版本',
  kb_restore: '恢复企业档案',
};
export const buildModeLabel = (mode?: string | null): string => BUILD_MODE_LABELS[mode ?? ''] ?? '读官网';

export const NOOP_STATUS_LABEL = '内容重复，未新增';
export const NOOP_NOTICE_MESSAGE = '这次上传的内容与已有资料完全相同，没有新增可整理的内容';

/**
 * A partial build looks the same as a succeeded one.
 */
const STATUSES: Record<string, { label: string; tone: KbTone }> = {
  succeeded: { label: '已完成', tone: 'success' },
  partial: { label: '已完成', tone: 'success' },
  created: { label: '准备中', tone: 'brand' },
  running: { label: '正在整理', tone: 'brand' },
  pending: { label: '排队中', tone: 'brand' },
  failed: { label: '整理失败', tone: 'danger' },
  cancelled: { label: '已取消', tone: 'neutral' },
};
export const buildStatusMeta = (
  status?: string | null,
  noop?: boolean | null,
): { label: string; tone: KbTone } =>
  noop
    ? { label: NOOP_STATUS_LABEL, tone: 'neutral' }
    : (STATUSES[status ?? ''] ?? { label: '还没有整理', tone: 'neutral' });

/**
 * What is neither a success nor in progress, such as a failed build, ends at "alert".
 */
export function taskStatusIcon(status?: string | null, noop?: boolean | null): KbIconName {
  if (noop) return 'history';
  if (status === 'succeeded' || status === 'partial') return 'check';
  return isKbTaskInProgress(status) ? 'refresh' : 'alert';
}

/**
 * The end time wins over the last update, and that over the start. `||` also skips empty strings.
 */
export const taskLastChangedAt = (task?: KbTask | null): string | null =>
  task?.finishedAt || task?.updatedAt || task?.startedAt || null;

/**
 * The empty string marks a step not reached yet. It is also a key in the tables indexed by this
 * type, so a new state needs an entry in them.
 */
export type KbStepState = 'done' | 'current' | '';
export const stepGlyph = (state: KbStepState): string => ({ done: '✓', current: '·', '': '' })[state];

/** Page limits of a build. */
export const BUDGET_OPTIONS = [
  { value: 24, label: '24 页', hint: '约 3–5 分钟' },
  { value: 60, label: '60 页', hint: '覆盖更多品类' },
  { value: 120, label: '120 页', hint: '较完整的一轮' },
  { value: 200, label: '200 页', hint: '尽量铺满站点' },
] as const;
export const DEFAULT_BUDGET = 24;
