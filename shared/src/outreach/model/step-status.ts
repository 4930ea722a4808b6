import type { OutreachPlanStep } from './plan';

/** The look of a step. Failed and cancelled steps look like skipped ones. */
export type StepTone = 'done' | 'running' | 'awaiting' | 'pending' | 'skipped';

const CANCELLED_STEP_STATUSES = ['CANCELLED', 'CANCELED'];

const entriesFor = (tone: StepTone, label: string, ...statuses: string[]) =>
  statuses.map((status) => [status, { tone, label }] as const);
const STATUSES = new Map([
  ...entriesFor('done', '已完成', 'COMPLETED', 'DONE', 'SUCCESS', 'SUCCEEDED'),
  ...entriesFor('running', '执行中', 'IN_PROGRESS', 'RUNNING'),
  ...entriesFor('awaiting', '待审批', 'AWAITING_APPROVAL'),
  ...entriesFor('skipped', '失败', 'FAILED'),
  ...entriesFor('skipped', '已跳过', 'SKIPPED'),
  ...entriesFor('skipped', '已取消', ...CANCELLED_STEP_STATUSES),
]);
type Status = string | null | undefined;
const normalize = (status: Status): string => status?.trim().toUpperCase() ?? '';
const findStatus = (status: Status) => STATUSES.get(normalize(status));

export const resolveStepStatusTone = (status: Status): StepTone => findStatus(status)?.tone ?? 'pending';
export const resolveStepStatusLabel = (status: Status): string => findStatus(status)?.label ?? '等待执行';
export const isDoneStepStatus = (status: Status): boolean => resolveStepStatusTone(status) === 'done';
export const isCancelledPlanStep = ({ status }: OutreachPlanStep): boolean =>
  CANCELLED_STEP_STATUSES.includes(normalize(status));
