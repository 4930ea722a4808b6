import type { MemberType } from '@/credit/types';
import { AGENT_ALL_LEAD_COUNT_OPTIONS, DEFAULT_TARGET_LEAD_COUNT } from './options';
import type { AgentRecord } from './record';

type Scheduled = Pick<AgentRecord, 'id' | 'schedule_enabled'>;

const LABELS: Readonly<Record<MemberType, string>> = {
  free: '免费会员',
  basic: '基础版会员',
  standard: '标准版会员',
  premium: '高级版会员',
};
export const getCurrentTierLabel = (tier: MemberType): string => LABELS[tier] ?? LABELS.free;

/** The maximum number of agents with automatic runs. */
export const SCHEDULE_LIMIT_BY_TIER: Readonly<Record<MemberType, number>> = {
  free: 0,
  basic: 1,
  standard: 2,
  premium: 2,
};
/**
 * The maximum number of companies per run that an agent's form allows, except to members of an organisation. The dialog that
 * starts a run does not apply it.
 */
export const LEAD_COUNT_LIMIT_BY_TIER: Readonly<Record<MemberType, number>> = {
  free: 0,
  basic: 5,
  standard: 5,
  premium: 10,
};

interface TierCard {
  label: string;
  limit: number;
  variant: 'current' | 'target';
}
/** The content of a dialog about a reached limit: the next higher tier, or that there is none. */
export type TierLimitModalContent =
  | { variant: 'upgrade'; upgradeTargetLabel: string; leftCard: TierCard; rightCard: TierCard }
  | { variant: 'at_max' };

const upgrade = (
  limits: Readonly<Record<MemberType, number>>,
  tier: MemberType,
  target: MemberType,
): TierLimitModalContent & { variant: 'upgrade' } => ({
  variant: 'upgrade',
  upgradeTargetLabel: LABELS[target],
  leftCard: { label: getCurrentTierLabel(tier), limit: limits[tier], variant: 'current' },
  rightCard: { label: LABELS[target], limit: limits[target], variant: 'target' },
});

export const countEnabledSchedules = (agents: readonly Scheduled[]): number =>
  agents.filter((agent) => agent.schedule_enabled).length;
/** The number of agents with automatic runs after enabling this one. */
export const countProjectedEnabledSchedules = (agents: readonly Scheduled[], id: number | null): number =>
  countEnabledSchedules(agents.filter((agent) => agent.id !== id)) + 1;

export function getScheduleLimitModalContent(tier: MemberType): TierLimitModalContent {
  if (tier === 'standard' || tier === 'premium') return { variant: 'at_max' };
  return upgrade(SCHEDULE_LIMIT_BY_TIER, tier, tier === 'basic' ? 'standard' : 'basic');
}

export const canSelectLeadCount = (count: number, tier: MemberType, allowsAnyLeadCount = false): boolean =>
  allowsAnyLeadCount || count <= LEAD_COUNT_LIMIT_BY_TIER[tier];

export function getLeadCountLimitModalContent(tier: MemberType, requested: number) {
  const isBeyondStandard = requested > LEAD_COUNT_LIMIT_BY_TIER.standard;
  const target = isBeyondStandard ? 'premium' : tier === 'free' ? 'basic' : 'standard';
  return upgrade(LEAD_COUNT_LIMIT_BY_TIER, tier, target);
}

/** Older agents may have this number, which is no longer offered. */
const FORMER_LEAD_COUNT = 15;

/** Limits a stored number of companies to what this user may choose. */
export function normalizeTargetLeadCount(
  count = DEFAULT_TARGET_LEAD_COUNT,
  tier: MemberType,
  allowsAnyLeadCount = false,
): number {
  const isOffered = AGENT_ALL_LEAD_COUNT_OPTIONS.includes(count);
  if (isOffered && allowsAnyLeadCount) return count;
  if (!isOffered && count !== FORMER_LEAD_COUNT) return DEFAULT_TARGET_LEAD_COUNT;
  // Free members have a limit of 0, but the form always shows a number that is offered.
  return Math.min(count, LEAD_COUNT_LIMIT_BY_TIER[tier] || DEFAULT_TARGET_LEAD_COUNT);
}
