import { number } from '@/core/http/read-record';
import { trimmedText } from '@/platform/read-value';
import { poolFillCompanies } from '../../calls/reviews';
import type { OutreachPoolMember } from '../../model/member';
import type { OutreachPlanCard } from '../../model/plan';
import type { OutreachAgentReview, OutreachReviewKind, PoolFillCandidate } from '../../model/review';

interface ReviewActionSpec {
  kindLabel: string;
  confirmLabel: string;
  /** "human_takeover" opens the takeover dialog instead of confirming the proposal. */
  confirmAction: 'review' | 'human_takeover';
  rejectLabel: string;
}
const REVIEW_ACTION_SPECS: Record<OutreachReviewKind, ReviewActionSpec> = {
  outreach_pool_fill: {
    kindLabel: '加入触达池',
    confirmLabel: '批准',
    confirmAction: 'review',
    rejectLabel: '拒绝',
  },
  outreach_complete: {
    kindLabel: '人工接管',
    confirmLabel: '人工接管',
    confirmAction: 'human_takeover',
    rejectLabel: '删除',
  },
  outreach_reject: {
    kindLabel: '退回公海',
    confirmLabel: '批准',
    confirmAction: 'review',
    rejectLabel: '删除',
  },
};
const isKnown = (kind: string): kind is OutreachReviewKind => Object.hasOwn(REVIEW_ACTION_SPECS, kind);

/** Labels and actions for a proposal; null for kinds that this client does not know. */
export function resolvePoolReviewActionSpec(kind: string, planFailure = false): ReviewActionSpec | null {
  if (!isKnown(kind)) return null;
  const spec = REVIEW_ACTION_SPECS[kind];
  return kind === 'outreach_reject' && planFailure
    ? { ...spec, kindLabel: '规划失败', rejectLabel: '重新规划' }
    : spec;
}

const poolFillReviewItem = (review: OutreachAgentReview, companyId: number): PoolFillCandidate | undefined =>
  poolFillCompanies(review).find(({ company_basic_id }) => number(company_basic_id) === companyId);

/** The company's plan; for a proposed company the draft that came with the proposal. */
export function resolvePoolReviewPlan(member: OutreachPoolMember): OutreachPlanCard | null {
  const fill = member.reviews?.find(({ kind }) => kind === 'outreach_pool_fill');
  return member.plan ?? (fill && poolFillReviewItem(fill, member.company_basic_id)?.plan) ?? null;
}

interface PoolReviewContent {
  primary?: string;
  secondary?: string;
  /** The customer's reply that triggered the proposal. */
  excerpt?: string;
  /** Why the company could not join the pool so far. The user can still confirm the proposal. */
  blockedReason?: string;
}
const withoutEmpty = (content: PoolReviewContent): PoolReviewContent =>
  Object.fromEntries(Object.entries(content).filter(([, value]) => value));

export function poolReviewDisplayContent(
  review: OutreachAgentReview | null | undefined,
  companyId: number,
): PoolReviewContent {
  if (!review) return {};
  if (review.kind === 'outreach_pool_fill') {
    const { reason, score, enroll_error } = poolFillReviewItem(review, companyId) ?? {};
    return withoutEmpty({
      primary: trimmedText(reason),
      secondary: typeof score === 'number' ? `匹配度 ${Math.round(score * 100)}%` : '',
      blockedReason: trimmedText(enroll_error),
    });
  }
  const { summary, suggestion, message_excerpt, plan_failure } = review.payload ?? {};
  const excerpt = trimmedText(message_excerpt);
  return plan_failure
    ? withoutEmpty({ primary: trimmedText(summary) || '规划失败，建议退回公海', excerpt })
    : withoutEmpty({ primary: trimmedText(summary), secondary: trimmedText(suggestion), excerpt });
}

interface PoolAdvice {
  kind: 'new_in_pool' | 'handoff' | 'return_to_sea' | 'continue_outreach';
  label: string;
}
/** In order of precedence. */
const ADVICE: [OutreachReviewKind, PoolAdvice][] = [
  ['outreach_pool_fill', { kind: 'new_in_pool', label: '新加入触达池' }],
  ['outreach_complete', { kind: 'handoff', label: '建议人工接管' }],
  ['outreach_reject', { kind: 'return_to_sea', label: '建议退回公海' }],
];
const findAdvice = (reviews: readonly OutreachAgentReview[]) =>
  ADVICE.find(([kind]) => reviews.some((review) => review.kind === kind));
/** The assistant's advice for a company. */
export const resolvePoolAdvice = ({ reviews = [] }: OutreachPoolMember): PoolAdvice =>
  findAdvice(reviews)?.[1] ?? { kind: 'continue_outreach', label: '计划继续触达' };
/**
 * The proposals behind the advice, which the card confirms together. Not all of them: an older one could return a customer to 公海
 * who has replied since. None if this client does not know their kinds.
 */
export function reviewsOfAdvice({ reviews = [] }: OutreachPoolMember): OutreachAgentReview[] {
  const advisedKind = findAdvice(reviews)?.[0];
  return reviews.filter(({ kind }) => kind === advisedKind);
}
