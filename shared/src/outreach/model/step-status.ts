import type { OutreachPlanStep } from './plan';

export type StepTone = 'done' | 'running' | 'awaiting' | 'pending' | 'skipped';

const DONE_STEP_STATUSES = ['COMPLETED', 'DONE', 'SUCCESS', 'SUCCEEDED'];
const CANCELLED_STEP_STATUSES = ['CANCELLED', 'CANCELED'];

const of = (tone: StepTone, label: string, ...statuses: string[]) =>
  statuses.map((status) => [status, { tone, label }] as const);
const STATUSES = new Map([
  ...of('done', '已完成', ...DONE_STEP_STATUSES),
  ...of('running', '执行中', 'IN_PROGRESS', 'RUNNING'),
  ...of('awaiting', '待审批', 'AWAITING_APPROVAL'),
  ...of('skipped', '失败', 'FAILED'),
  ...of('skipped', '已跳过', 'SKIPPED'),
  ...of('skipped', '已取消', ...CANCELLED_STEP_STATUSES),
]);
type Status = string | null | undefined;
const plain = (status: Status): string => status?.trim().toUpperCase() ?? '';
const infoOf = (status: Status) => STATUSES.get(plain(status));

export const resolveStepStatusTone = (status: Status): StepTone => infoOf(status)?.tone ?? 'pending';
export const resolveStepStatusLabel = (status: Status): string => infoOf(status)?.label ?? '等待执行';
export const isDoneStepStatus = (status: Status): boolean => resolveStepStatusTone(status) === 'done';
export const isCancelledPlanStep = ({ status }: OutreachPlanStep): boolean =>
  CANCELLED_STEP_STATUSES.includes(plain(status));
