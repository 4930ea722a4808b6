import { useEffect, useState } from 'react';
import { useStableFunctions } from '@/platform/stable';
import { isFormDirty } from '../../state/edits';
import { useOutreachContext, useOutreachStore } from '../../store';

/** Leaving the open form: asks first when something would be lost. */
export function useLeaving(leave: () => void) {
  const store = useOutreachStore();
  const reset = useOutreachContext((state) => state.resetFormToSnapshot);
  const [isAsking, setAsking] = useState(false);
  const isDirty = useOutreachContext(({ editor }) => isFormDirty(editor));
  const done = useStableFunctions({ leave });
  // A save that was under way has ended meanwhile: nothing is left to ask about.
  useEffect(() => {
    if (!isAsking || isDirty) return;
    setAsking(false);
    done.leave();
  }, [isAsking, isDirty, done]);
  return {
    ask: () => {
      const { editor, isLoadingDetail } = store.getState();
      // Until an assistant is there, the form is still that of the one before, which keeps its edits.
      if (!isLoadingDetail && isFormDirty(editor)) setAsking(true);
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
