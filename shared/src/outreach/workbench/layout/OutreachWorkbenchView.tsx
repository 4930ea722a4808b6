import { useEffect, useLayoutEffect, useState } from 'react';
import { useStore } from 'zustand';
import { useBatchRunStore } from '../board/BatchRunProvider';
import { BoardProvider } from '../board/board-context';
import { createBoard } from '../board/create-board';
import type { OutreachWorkbenchViewProps } from '../board/props';
import { useIsReadOnly } from '../board/use-access';
import { useLatestStepDrafts } from '../drafts/StepDraftsProvider';
import { Board } from './Board';
import { openLinkedCompany } from './open-linked-company';

/** The board with the companies of all assistants, or of one. */
export function OutreachWorkbenchView(props: OutreachWorkbenchViewProps) {
  const { agents, selectedAgentId, initialFilter, onSummaryAgentsChange } = props;
  const batch = useBatchRunStore();
  const isReadOnly = useIsReadOnly(agents);
  const readDrafts = useLatestStepDrafts();
  const currentProps = { ...props, isReadOnly, readDrafts };
  const [board] = useState(() =>
    createBoard({ agentId: selectedAgentId, initialFilter, batch, props: currentProps }),
  );
  useLayoutEffect(() => board.setProps(currentProps));
  useEffect(() => {
    const unmounted = new AbortController();
    const isLinked = Boolean(board.store.getState().query.search);
    void board.load().then(() => (isLinked ? openLinkedCompany(board, unmounted.signal) : undefined));
    const stop = batch.subscribe((state, previous) => {
      if (state.done !== previous.done) board.unselect(state.done);
    });
    return () => {
      unmounted.abort();
      stop();
      board.close();
    };
  }, [board, batch]);
  useEffect(() => board.showAgent(selectedAgentId), [board, selectedAgentId]);
  const loadedAgents = useStore(board.store, ({ data }) => data?.agents);
  useEffect(() => {
    if (loadedAgents) onSummaryAgentsChange?.([...loadedAgents]);
  }, [loadedAgents, onSummaryAgentsChange]);
  return (
    <BoardProvider value={board}>
      <Board {...props} isReadOnly={isReadOnly} actions={board.actions} />
    </BoardProvider>
  );
}
