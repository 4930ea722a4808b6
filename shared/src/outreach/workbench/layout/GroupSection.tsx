/*
 * Renders the companies of one assistant with header, cards and pager. `GroupSection` is used when
 * all assistants are shown and decides whether the group is open; `MemberList` and `MemberPager`
 * also serve the view of a single assistant. While the user is in the list, the code avoids sudden
 * jumps: a removed card leaves a gap of its own height, and a group that was open doesn't fold up.
 */
import { memo, useState } from 'react';
import { ProspectListPaginationBar } from '@/design/controls/pager';
import type { OutreachPoolMember } from '../../model/member';
import { useBoard, useBoardState } from '../board/board-context';
import type { BoardGroup } from '../board/groups';
import { pageCountOf } from '../board/query';
import type { RemovedMember } from '../board/state';
import { memberSelectionKey } from '../model/member-key';
import { resolveMemberCardRenderKind } from '../model/pool-status';
import { AgentHeader } from './AgentHeader';
import { BoardCard } from './BoardCard';
import styles from './groups.module.css';
import { useSharedBoardProps } from './shared-props';

/**
 * Takes over the height of the removed card, so the cards below keep their position.
 */
const RemovedPlaceholder = ({ removed }: { removed: RemovedMember }) => (
  <p className={styles.removed} data-removed style={{ height: removed.height }}>
    <span>
      「{removed.name}」{removed.isOnLaterPage ? '已排到这个列表的后面' : '已不在这个列表中'}
    </span>
  </p>
);

/** The companies of one assistant. A removed company leaves a placeholder while the pointer is over it. */
export const MemberList = memo(function MemberList({
  agentId,
  members,
}: {
  agentId: number;
  members: readonly OutreachPoolMember[];
}) {
  // Gives null for a removal in another assistant's list, so that only the list concerned renders
  // again.
  const removed = useBoardState((state) =>
    state.removedMember?.agentId === agentId ? state.removedMember : null,
  );
  // The render kind is part of the key, so a card that changes its kind is mounted anew and
  // doesn't carry local state over from the old one.
  const cards = members.map((member) => (
    <BoardCard
      key={`${resolveMemberCardRenderKind(member)}:${memberSelectionKey(member)}`}
      member={member}
      agentId={agentId}
    />
  ));
  // Inserts without replacing anything: with cards A and C and index 1 the result is A,
  // placeholder, C. An index past the end appends. The array is fresh from `map`, so `members`
  // stays untouched.
  if (removed) cards.splice(removed.index, 0, <RemovedPlaceholder key="removed" removed={removed} />);
  return <div className={styles.cards}>{cards}</div>;
});

interface MemberPagerProps {
  agentId: number;
  page: number;
  /** Number of companies on all pages. */
  count: number;
  isLoading: boolean;
  onPageChange: (page: number) => void;
}
/** The pager below a `MemberList`. Like a card, it stays under the pointer when the list changes. */
export function MemberPager({ agentId, page, count, isLoading, onPageChange }: MemberPagerProps) {
  const { isNarrow } = useSharedBoardProps();
  return (
    <div data-anchor-key={`pager:${agentId}`}>
      <ProspectListPaginationBar
        page={page}
        totalPages={pageCountOf(count)}
        totalCount={count}
        loading={isLoading}
        forceCompact={isNarrow || undefined}
        onPageChange={onPageChange}
      />
    </div>
  );
}

interface GroupSectionProps {
  group: BoardGroup;
  stickyTop: number;
  /**
   * The user's own choice, kept by the parent. A group can be collapsed without it, and the choice
   * survives such a phase.
   */
  isCollapsedByUser: boolean;
  onToggle: () => void;
}
export function GroupSection({ group, stickyTop, isCollapsedByUser, onToggle }: GroupSectionProps) {
  const { agent, members, count, hasPages, page } = group;
  const id = agent.agent_id;
  const board = useBoard();
  const { onSelectAgentId } = useSharedBoardProps();
  // Looks only at this group's id, so turning a page here doesn't mark the pagers of other groups
  // as loading.
  const isLoadingPage = useBoardState(({ loadingGroupIds }) => loadingGroupIds.includes(id));
  // A frozen order is the sign that the user is in the list.
  const isUserInList = useBoardState(({ frozenOrder }) => frozenOrder !== null);
  // A group that loses its last selectable company collapses, but not while the user is in the list.
  const [wasOpenable, setWasOpenable] = useState(group.isOpenable);
  // Suppose an open group loses its last selectable company. With the user in the list
  // `wasOpenable` keeps it open; once the order is no longer frozen both parts are false and it
  // closes. Entering the list again doesn't reopen it, because the remembered value is then false
  // as well.
  const isOpenable = group.isOpenable || (isUserInList && wasOpenable);
  // Setting state while rendering makes React repeat this component at once, before its children.
  // The comparison is needed to end this: on the repeat both values are equal.
  if (isOpenable !== wasOpenable) setWasOpenable(isOpenable);
  // An empty group can be open, because it shows why it is empty.
  const canOpen = isOpenable || members.length === 0;
  // The user's choice always wins. A group that has companies but none selectable is collapsed
  // too, and its header gets no toggle.
  const isCollapsed = isCollapsedByUser || !canOpen;
  return (
    <section className={styles.group} aria-label={agent.agent_name}>
      <AgentHeader
        agentId={id}
        mode="all"
        stickyTop={stickyTop}
        collapsed={isCollapsed}
        onToggleCollapse={canOpen ? onToggle : undefined}
      />
      {isCollapsed ? null : members.length ? (
        <MemberList agentId={id} members={members} />
      ) : (
        <p className={styles.empty}>
          {agent.total > 0 ? (
            <>
              该助手共有 {agent.total} 家潜客（含 {agent.pending_approval} 待审批），可切换为单独查看
              <button
                type="button"
                onClick={() => {
                  // The tab hides all of them.
                  void board.showStatus(null);
                  // Runs right after the status reset has been started, without waiting for its
                  // load.
                  onSelectAgentId(id);
                }}
              >
                只看该助手 →
              </button>
            </>
          ) : (
            '该助手触达池暂无公司，可点击右上角「手动补池」或「一键自动补池」'
          )}
        </p>
      )}
      {!isCollapsed && hasPages ? (
        <MemberPager
          agentId={id}
          page={page}
          count={count}
          isLoading={isLoadingPage}
          onPageChange={(next) => void board.openGroupPage(id, next)}
        />
      ) : null}
    </section>
  );
}
