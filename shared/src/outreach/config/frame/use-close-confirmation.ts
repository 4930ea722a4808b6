import { useEffect, useState } from 'react';
import { hasEdits } from '@/core/forms/record-form';
import { useStableFunctions } from '@/platform/stable';
import { useOutreachContext, useOutreachStore } from '../../store';

/** Closes the open form; asks for confirmation if it has unsaved changes. */
export function useCloseConfirmation(onClose: () => void) {
  const store = useOutreachStore();
  const discardEdits = useOutreachContext((state) => state.discardEdits);
  const [isConfirming, setConfirming] = useState(false);
  const isDirty = useOutreachContext(({ editor }) => hasEdits(editor));
  const handlers = useStableFunctions({ onClose });
  // A pending save has finished while the dialog was open: nothing is left to confirm.
  useEffect(() => {
    if (!isConfirming || isDirty) return;
    setConfirming(false);
    handlers.onClose();
  }, [isConfirming, isDirty, handlers]);
  return {
    requestClose: () => {
      const { editor, isLoadingDetail } = store.getState();
      // While an assistant is loading, the store still holds the previous form, whose edits are kept as a draft.
      if (!isLoadingDetail && hasEdits(editor)) setConfirming(true);
      else onClose();
    },
    dialog: {
      visible: isConfirming,
      onKeep: () => setConfirming(false),
      onDiscard: () => {
        setConfirming(false);
        discardEdits();
        onClose();
      },
    },
  };
}
