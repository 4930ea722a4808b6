import { useEffect, useState } from 'react';
import { useAgentContext, useAgentStore } from '../store';
import { AgentEditorSidebar } from './AgentEditorSidebar';

interface Props {
  agentId: number;
  onClose: () => void;
  isSheet: boolean;
}

/** The form of a chat's agent in the panel beside it, or in a sheet; either closes with the form. */
export function ChatAgentEditor({ agentId, onClose, isSheet }: Props) {
  const store = useAgentStore();
  const key = useAgentContext(({ editor }) => (editor?.editingAgentId === agentId ? editor.key : null));
  const [shown, setShown] = useState<number | null>(null);
  useEffect(() => {
    let isGone = false;
    void store
      .getState()
      .editAgent(agentId)
      .then((isOpen) => {
        if (isGone) return;
        if (isOpen) setShown(store.getState().editor?.key ?? null);
        else onClose();
      });
    return () => {
      isGone = true;
    };
    // The panel hands over another function each time it draws.
    // oxlint-disable-next-line react-hooks/exhaustive-deps
  }, [agentId, store]);
  const isSaved = shown !== null && shown !== key;
  useEffect(() => {
    if (isSaved) onClose();
  }, [isSaved, onClose]);
  const isLoading = shown === null || shown !== key;
  return <AgentEditorSidebar onClose={onClose} isLoading={isLoading} isSheet={isSheet} />;
}
