import { useEffect, useEffectEvent, useLayoutEffect, useState } from 'react';
import { useStore } from 'zustand';
import { onceFor } from '@/platform/once-for';
import { useBatchRunStore } from '../board/BatchRunProvider';
import { BoardProvider } from '../board/board-context';
import { createBoard } from '../board/create-board';
import type { OutreachWorkbenchViewProps } from '../board/props';
import { useIsReadOnly } from '../board/use-access';
import { useLatestStepDrafts } from '../drafts/StepDraftsProvider';
import type { OutreachPoolFilter } from '../model/pool-filter';
import { Board } from './Board';
import { openLinkedCompany } from './open-linked-company';

/**
 * The user's last search and filter, restored when he returns from another screen. Each user session has its own batch store,
 * which serves as the key.
 */
const lastFilterOf = onceFor((_store: object): { current: OutreachPoolFilter | null } => ({
  current: null,
}));

/** The board with the companies of all assistants, or of one. */
export function OutreachWorkbenchView(props: OutreachWorkbenchViewProps) {
  const { agents, selectedAgentId, initialFilter, onSummaryAgentsChange } = props;
  const batch = useBatchRunStore();
  const isReadOnly = useIsReadOnly(agents);
  const readDrafts = useLatestStepDrafts();
  const currentProps = { ...props, isReadOnly, readDrafts };
  const lastFilter = lastFilterOf(batch);
  const [board] = useState(() =>
    createBoard({
      agentId: selectedAgentId,
      initialFilter: initialFilter === null ? lastFilter.current : initialFilter,
      batch,
      props: currentProps,
    }),
  );
  const [isLinked] = useState(Boolean(initialFilter?.companyNameKeyword));
  useLayoutEffect(() => board.setProps(currentProps));
  useEffect(() => {
    const unmounted = new AbortController();
    void board.load().then(() => (isLinked ? openLinkedCompany(board, unmounted.signal) : undefined));
    return () => {
      unmounted.abort();
      lastFilter.current = board.chosenFilter();
      board.close();
    };
  }, [board, isLinked, lastFilter]);
  useEffect(
    () =>
      batch.subscribe(({ done }, previous) => {
        if (done !== previous.done) board.unselect(done);
      }),
    [board, batch],
  );
  const reportFilterChange = useEffectEvent(props.onFilterChange);
  useEffect(
    () =>
      board.store.subscribe(({ query: { search, filter } }, { query: previous }) => {
        if (search !== previous.search || filter !== previous.filter) reportFilterChange();
      }),
    [board],
  );
  useEffect(() => board.showAgent(selectedAgentId), [board, selectedAgentId]);
  const loadedAgents = useStore(board.store, ({ data }) => data?.agents);
  useEffect(() => {
    if (loadedAgents) onSummaryAgentsChange([...loadedAgents]);
  }, [loadedAgents, onSummaryAgentsChange]);
  return (
    <BoardProvider value={board}>
      <Board {...props} isReadOnly={isReadOnly} actions={board.actions} />
    </BoardProvider>
  );
}
