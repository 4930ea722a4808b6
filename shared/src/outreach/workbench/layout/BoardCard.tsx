/*
 * Connects one pool member to its card. Shared props tell who owns the assistant and whether it is
 * read-only, while batch progress, the running action and the selection come from the stores
 * through narrow selectors.
 */
import { memo } from 'react';
import type { OutreachPoolMember } from '../../model/member';
import { useBatchRun } from '../board/BatchRunProvider';
import { useBoardState } from '../board/board-context';
import { PoolCard } from '../cards/PoolCard';
import { memberSelectionKey } from '../model/member-key';
import { useSharedCardProps } from './shared-props';

/** A company on the board. Subscribes to its own state, so that the list need not re-render. */
export const BoardCard = memo(function BoardCard({
  member,
  agentId,
}: {
  member: OutreachPoolMember;
  agentId: number;
}) {
  const { isReadOnly, selectedCompanyId, actions, actionsForOthers, isOwn } = useSharedCardProps();
  // The selection set and the scroll anchor both use this key, whereas batch statuses are looked
  // up by `company_basic_id`.
  const key = memberSelectionKey(member);
  const batchStatus = useBatchRun((state) => state.statuses[member.company_basic_id]);
  const runningBatch = useBatchRun((state) => state.busyKey);
  const runningAction = useBoardState((state) => state.busyKey);
  // The selector yields a boolean, so selecting another company leaves it unchanged and causes no
  // render here.
  const isChosen = useBoardState((state) => state.selected.has(key));
  return (
    <div data-anchor-key={key}>
      <PoolCard
        member={member}
        agentId={agentId}
        actions={isOwn(agentId) ? actions : actionsForOthers}
        readOnly={isReadOnly(agentId)}
        checked={isChosen}
        highlighted={selectedCompanyId === member.company_basic_id}
        batchStatus={batchStatus}
        busyKey={runningAction || runningBatch}
      />
    </div>
  );
});
