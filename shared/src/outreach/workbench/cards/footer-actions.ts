import type { PoolCardProps } from './props';

/** Handlers for the footer buttons that most cards share. Read-only cards have no footer. */
export function footerActions({ member, actions: { onAdjustPlan, ...actions } }: PoolCardProps) {
  // A completed plan can be neither changed nor paused.
  const isCompleted = member.pool_status === 'completed';
  return {
    onHumanTakeover: () => actions.onHumanTakeover(member),
    onReturnToSea: () => actions.onReturnToSea(member),
    onAdjustPlan: onAdjustPlan && !isCompleted ? () => onAdjustPlan(member) : undefined,
    onPause: isCompleted ? undefined : () => actions.onPause(member),
    isPaused: member.pool_status === 'paused',
  };
}
