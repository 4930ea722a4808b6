import { useState } from 'react';
import { isFormDirty } from '../../state/unsaved';
import { useOutreachContext, useOutreachStore } from '../../store';

/** Leaving the open form: asks first when something would be lost. */
export function useLeaving(leave: () => void) {
  const store = useOutreachStore();
  const reset = useOutreachContext((state) => state.resetFormToSnapshot);
  const [isAsking, setAsking] = useState(false);
  return {
    ask: () => {
      if (isFormDirty(store.getState().editor)) setAsking(true);
      else leave();
    },
    dialog: {
      visible: isAsking,
      onKeep: () => setAsking(false),
      onDiscard: () => {
        setAsking(false);
        reset();
        leave();
      },
    },
  };
}
