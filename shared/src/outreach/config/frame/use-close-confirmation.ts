import { useState } from 'react';
import { closingDiscardsEdits } from '@/core/forms/form-sessions';
import { useOutreachContext, useOutreachStore } from '../../store';

/** Closes an assistant's form; asks for confirmation if that would discard edits. */
export function useCloseConfirmation(agentId: number | null, onClose: () => void) {
  const store = useOutreachStore();
  const discardEdits = useOutreachContext((state) => state.discardEdits);
  const [isConfirming, setConfirming] = useState(false);
  return {
    requestClose: () => {
      const { editor, isLoadingDetail } = store.getState();
      // Until the assistant is loaded, the store still holds the previous form, whose edits are kept as a draft.
      const isLoaded = !isLoadingDetail && editor?.recordId === agentId;
      if (isLoaded && closingDiscardsEdits(editor)) setConfirming(true);
      else onClose();
    },
    dialog: {
      visible: isConfirming,
      onKeep: () => setConfirming(false),
      onDiscard: () => {
        setConfirming(false);
        void discardEdits();
        onClose();
      },
    },
  };
}
