import { useState } from 'react';
import { closingDiscardsEdits } from '@/core/forms/form-sessions';
import { ConfirmDialog } from '@/design/controls/modal';
import { AGENT_COPY } from '../model/texts';
import { useAgentStore } from '../store';

/** Closes the open form; asks for confirmation if that would discard edits. The caller renders `confirmation`. */
export function useLeaveEditor(onClosed?: () => void) {
  const store = useAgentStore();
  const [isAsking, setAsking] = useState(false);
  const leave = () => {
    setAsking(false);
    void store.getState().closeForm();
    onClosed?.();
  };
  return {
    askToLeave() {
      const { editor } = store.getState();
      // The form of a running smart fill is parked with its edits.
      if (editor && editor.smartFill !== 'running' && closingDiscardsEdits(editor)) setAsking(true);
      else leave();
    },
    confirmation: (
      <ConfirmDialog
        visible={isAsking}
        title={AGENT_COPY.discardTitle}
        description={AGENT_COPY.discardDescription}
        confirmText={AGENT_COPY.discardConfirm}
        cancelText={AGENT_COPY.discardCancel}
        onConfirm={leave}
        onClose={() => setAsking(false)}
      />
    ),
  };
}
