import { useEffect, useState } from 'react';
import { useAgentContext, useAgentStore } from '../store';
import { AgentEditorSidebar } from './AgentEditorSidebar';

interface Props {
  agentId: number;
  onClose: () => void;
  isSheet: boolean;
}

/** Loads a chat's agent into the editor beside the chat; closes when the form was saved or could not be opened. */
export function ChatAgentEditor({ agentId, onClose, isSheet }: Props) {
  const store = useAgentStore();
  const currentKey = useAgentContext(({ editor }) => editor?.key ?? null);
  /** Of the form that this editor has opened. */
  const [openedKey, setOpenedKey] = useState<number | null>(null);
  useEffect(() => {
    let isCancelled = false;
    void store
      .getState()
      .editAgent(agentId)
      .then((isOpen) => {
        if (isCancelled) return;
        if (isOpen) setOpenedKey(store.getState().editor?.key ?? null);
        else onClose();
      });
    return () => {
      isCancelled = true;
    };
    // `onClose` changes on every render of the panel.
    // oxlint-disable-next-line react-hooks/exhaustive-deps
  }, [agentId, store]);
  const isFormOpen = openedKey !== null && openedKey === currentKey;
  // The store removes a form once it is saved or discarded.
  const isFormClosed = openedKey !== null && !isFormOpen;
  useEffect(() => {
    if (isFormClosed) onClose();
  }, [isFormClosed, onClose]);
  return <AgentEditorSidebar onClose={onClose} isLoading={!isFormOpen} isSheet={isSheet} />;
}
