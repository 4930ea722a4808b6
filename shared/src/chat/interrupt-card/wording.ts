import type { ChatInterrupt, InterruptOption } from '@/conversation/types';

const DEFAULT_PRICE = 10;
const BACKGROUND_CHECK_LABEL = 'company_background_check';
const isAboveZero = (value: unknown): value is number =>
  typeof value === 'number' && Number.isFinite(value) && value > 0;

export const isBackgroundCheck = ({ approval_scope, charge_details }: ChatInterrupt): boolean =>
  approval_scope === 'paid_tools_batch' &&
  (charge_details ?? []).some(({ label }) => label === BACKGROUND_CHECK_LABEL);

/** Returns the number of free checks left, or null if the service does not count them. */
function freeChecksOf(interrupt: ChatInterrupt): number | null {
  const { free_remaining: freeRemaining } = interrupt;
  if (!isBackgroundCheck(interrupt) || typeof freeRemaining !== 'number' || !Number.isFinite(freeRemaining))
    return null;
  return Math.max(0, Math.trunc(freeRemaining));
}

/** Returns the maximum cost of an option. A free check costs 0, whatever its option says. */
export function costOf(interrupt: ChatInterrupt, option: InterruptOption | undefined): number {
  const cost = Number(option?.credit);
  const isFree = isAboveZero(freeChecksOf(interrupt));
  return isFree || !isAboveZero(cost) ? 0 : cost;
}

function pricePerCheck({ point_price, charge_details }: ChatInterrupt): number {
  if (isAboveZero(point_price)) return point_price;
  const maxPoints = charge_details?.find(({ label }) => label === BACKGROUND_CHECK_LABEL)?.max_points;
  return isAboveZero(maxPoints) ? maxPoints : DEFAULT_PRICE;
}

export function getQuestionText(interrupt: ChatInterrupt): string {
  const free = freeChecksOf(interrupt);
  if (free === null) return interrupt.message ?? '';
  const cost = free
    ? `本次背调将使用免费额度（剩余 ${free} 次），不消耗小鱼干。`
    : `免费背调次数已用完，本次将消耗 ${pricePerCheck(interrupt)} 小鱼干。`;
  return `${cost}\n是否继续执行本轮背调？`;
}

const TAG_LABELS: Record<string, string> = { country: '国家', trade_count: '贸易次数（近一年内）' };
export const tagLinesOf = ({ tags }: InterruptOption): string[] =>
  Object.entries(tags ?? {}).map(([key, value]) => `${TAG_LABELS[key] ?? key}：${value}`);

/** One answer in the service's format. */
export interface QuestionAnswer {
  id: string | number;
  selected?: string[];
  custom?: string;
}
export function readAnswers(value: unknown): QuestionAnswer[] {
  try {
    const { answers } = JSON.parse(String(value)) as { answers?: (QuestionAnswer | null)[] };
    return Array.isArray(answers) ? answers.filter((answer) => answer !== null) : [];
  } catch {
    return [];
  }
}

/** Summarises the user's answer for display. */
export function answerLabelOf({ resume_value, options }: ChatInterrupt): string {
  if (!resume_value) return '';
  const { type, value } = resume_value;
  if (type === 'reject') return '已选择换一批';
  if (type === 'ask_user_batch') {
    const words = readAnswers(value).flatMap(({ selected, custom }) => [...(selected ?? []), custom ?? '']);
    return (
      words
        .map((word) => word.trim())
        .filter(Boolean)
        .join('、') || '已提交回答'
    );
  }
  const selectedOption = options?.find((option) => String(option.value) === String(value));
  return selectedOption?.label ?? String(value ?? '');
}
