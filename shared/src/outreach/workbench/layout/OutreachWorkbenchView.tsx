import { useEffect, useLayoutEffect, useState } from 'react';
import { useStore } from 'zustand';
import { useBatchRunStore } from '../board/BatchRunProvider';
import { BoardProvider } from '../board/board-context';
import { createBoard } from '../board/create-board';
import type { OutreachWorkbenchViewProps } from '../board/props';
import { useIsReadOnly } from '../board/use-access';
import { Board } from './Board';
import { openLinkedCompany } from './open-linked-company';

/** The companies of all assistants, or of one: what waits for a decision, what runs, what is planned. */
export function OutreachWorkbenchView(props: OutreachWorkbenchViewProps) {
  const { agents, selectedAgentId, initialFilter, onSummaryAgentsChange } = props;
  const batch = useBatchRunStore();
  const isReadOnly = useIsReadOnly(agents);
  const host = { ...props, isReadOnly };
  const [board] = useState(() => createBoard({ agentId: selectedAgentId, initialFilter, batch, host }));
  useLayoutEffect(() => board.meet(host));
  useEffect(() => {
    const left = new AbortController();
    const isLinked = Boolean(board.store.getState().query.search);
    void board.load('full').then(() => (isLinked ? openLinkedCompany(board, left.signal) : undefined));
    const stop = batch.subscribe((now, before) => {
      if (now.done !== before.done) board.unselect(now.done);
    });
    return () => {
      left.abort();
      stop();
      board.close();
    };
  }, [board, batch]);
  useEffect(() => board.showAgent(selectedAgentId), [board, selectedAgentId]);
  const known = useStore(board.store, ({ data }) => data?.agents);
  useEffect(() => {
    if (known) onSummaryAgentsChange?.([...known]);
  }, [known, onSummaryAgentsChange]);
  return (
    <BoardProvider value={board}>
      <Board {...props} isReadOnly={isReadOnly} actions={board.actions} />
    </BoardProvider>
  );
}
