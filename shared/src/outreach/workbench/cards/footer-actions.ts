import type { PoolCardProps } from './props';

/** The buttons that most cards have in common, each with its member. */
export function footerActions({ member, act, readOnly }: PoolCardProps) {
  const { takeOver, returnToSea, adjustPlan, togglePause } = act;
  const isOver = member.pool_status === 'completed';
  return {
    onTakeOver: takeOver && !readOnly ? () => takeOver(member) : undefined,
    onReturnToSea: returnToSea && !readOnly ? () => returnToSea(member) : undefined,
    // What is over can neither be changed nor paused.
    onAdjustPlan: adjustPlan && !readOnly && !isOver ? () => adjustPlan(member) : undefined,
    onPause: togglePause && !readOnly && !isOver ? () => togglePause(member) : undefined,
    isPaused: member.pool_status === 'paused',
  };
}
