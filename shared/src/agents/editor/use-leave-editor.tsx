import { useState } from 'react';
import { ConfirmDialog } from '@/design/controls/modal';
import { AGENT_COPY } from '../model/words';
import { hasUnsavedChanges } from '../state/openings';
import { useAgentStore } from '../store';

/** The way out of the open form: it asks first when something would be lost. Draw `question` somewhere. */
export function useLeaveEditor(onLeft?: () => void) {
  const store = useAgentStore();
  const [isAsking, setAsking] = useState(false);
  const leave = () => {
    setAsking(false);
    void store.getState().closeCreateModal();
    onLeft?.();
  };
  return {
    askToLeave() {
      const { editor } = store.getState();
      // A smart fill under way takes its form along; nothing is lost.
      if (editor && !editor.isExtracting && hasUnsavedChanges(editor)) setAsking(true);
      else leave();
    },
    question: (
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
