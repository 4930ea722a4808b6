import { memo, useState } from 'react';
import { ProspectListPaginationBar } from '@/design/controls/pager';
import type { OutreachPoolMember } from '../../model/member';
import { useBoard, useBoardState } from '../board/board-context';
import type { ShownGroup } from '../board/groups';
import { pagesOf } from '../board/query';
import type { LeftMember } from '../board/state';
import { memberSelectionKey } from '../model/member-key';
import { resolveMemberCardRenderKind } from '../model/pool-status';
import { AgentHeader } from './AgentHeader';
import { BoardCard } from './BoardCard';
import styles from './groups.module.css';
import { useBoardPlace } from './places';
import { pagerKey } from './use-still-list';

const LeftPlace = ({ left }: { left: LeftMember }) => (
  <p className={styles.left} data-left style={{ height: left.height }}>
    「{left.name}」{left.isFurtherDown ? '已排到这个列表的后面' : '已不在这个列表中'}
  </p>
);

/** The companies of one assistant. One that has just left keeps its room while the pointer is there. */
export const MemberList = memo(function MemberList({
  agentId,
  members,
}: {
  agentId: number;
  members: readonly OutreachPoolMember[];
}) {
  const left = useBoardState((state) => (state.left?.agentId === agentId ? state.left : null));
  const cards = members.map((member) => (
    <BoardCard
      key={`${resolveMemberCardRenderKind(member)}:${memberSelectionKey(member, agentId)}`}
      member={member}
      agentId={agentId}
    />
  ));
  if (left) cards.splice(left.place, 0, <LeftPlace key="left" left={left} />);
  return <div className={styles.cards}>{cards}</div>;
});

interface GroupSectionProps {
  group: ShownGroup;
  stickyTop: number;
  isFolded: boolean;
  onFold: () => void;
}
export function GroupSection({ group, stickyTop, isFolded, onFold }: GroupSectionProps) {
  const { agent, members, count, hasPages, page } = group;
  const id = agent.agent_id;
  const board = useBoard();
  const { isNarrow, onSelectAgentId } = useBoardPlace();
  const isTurning = useBoardState(({ turning }) => turning.includes(id));
  // A group that has nothing to choose folds by itself, but not under the user's hand.
  const isHeld = useBoardState(({ heldOrder }) => heldOrder !== null);
  const [isOpenable, setOpenable] = useState(group.isOpenable);
  if (isOpenable !== group.isOpenable && (group.isOpenable || !isHeld)) setOpenable(group.isOpenable);
  const isShut = isFolded || (members.length > 0 && !isOpenable);
  return (
    <section className={styles.group} aria-label={agent.agent_name}>
      <AgentHeader
        agentId={id}
        mode="all"
        stickyTop={stickyTop}
        collapsed={isShut}
        onToggleCollapse={onFold}
      />
      {isShut ? null : members.length ? (
        <MemberList agentId={id} members={members} />
      ) : (
        <p className={styles.nobody}>
          {agent.total > 0 ? (
            <>
              该助手共有 {agent.total} 家潜客（含 {agent.pending_approval} 待审批），可切换为单独查看
              <button type="button" onClick={() => onSelectAgentId(id)}>
                只看该助手 →
              </button>
            </>
          ) : (
            '该助手触达池暂无公司，可点击右上角「手动补池」或「一键自动补池」'
          )}
        </p>
      )}
      {!isShut && hasPages ? (
        <div {...pagerKey(id)}>
          <ProspectListPaginationBar
            page={page}
            totalPages={pagesOf(count)}
            totalCount={count}
            loading={isTurning}
            forceCompact={isNarrow || undefined}
            onPageChange={(next) => board.turnGroup(id, next)}
          />
        </div>
      ) : null}
    </section>
  );
}
