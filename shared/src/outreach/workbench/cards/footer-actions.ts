import type { PoolCardProps } from './props';

/** The buttons that most cards have in common, each with its member. */
export function footerActions({ member, act, readOnly }: PoolCardProps) {
  const { onHumanTakeover, onReturnToSea, onAdjustPlan, onPause } = act;
  const isOver = member.pool_status === 'completed';
  return {
    onHumanTakeover: onHumanTakeover && !readOnly ? () => onHumanTakeover(member) : undefined,
    onReturnToSea: onReturnToSea && !readOnly ? () => onReturnToSea(member) : undefined,
    // What is over can neither be changed nor paused.
    onAdjustPlan: onAdjustPlan && !readOnly && !isOver ? () => onAdjustPlan(member) : undefined,
    onPause: onPause && !readOnly && !isOver ? () => onPause(member) : undefined,
    isPaused: member.pool_status === 'paused',
  };
}
