import type { PoolCardProps } from './props';

/** Handlers for the footer buttons that most cards share. */
export function footerActions({ member, actions, readOnly }: PoolCardProps) {
  const { onHumanTakeover, onReturnToSea, onAdjustPlan, onPause } = actions;
  const isCompleted = member.pool_status === 'completed';
  return {
    onHumanTakeover: onHumanTakeover && !readOnly ? () => onHumanTakeover(member) : undefined,
    onReturnToSea: onReturnToSea && !readOnly ? () => onReturnToSea(member) : undefined,
    // A completed plan can be neither changed nor paused.
    onAdjustPlan: onAdjustPlan && !readOnly && !isCompleted ? () => onAdjustPlan(member) : undefined,
    onPause: onPause && !readOnly && !isCompleted ? () => onPause(member) : undefined,
    isPaused: member.pool_status === 'paused',
  };
}
