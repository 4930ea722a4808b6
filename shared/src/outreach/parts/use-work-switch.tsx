import { useState } from 'react';
import { ConfirmDialog } from '@/design/controls/modal';
import { showGlobalToast } from '@/design/theme';
import { OUTREACH_WORK_SWITCH_COPY } from '../model/work-state';

interface WorkSwitchOptions {
  /** False while the assistant is paused. */
  enabled: boolean;
  toggle: (enabled: boolean) => Promise<boolean>;
  resumeHint?: string | null | undefined;
}

/**
 * The confirmation dialog for pausing and resuming an assistant. When resuming, first shows a hint at missing
 * settings.
 */
export function useWorkSwitch({ enabled, toggle, resumeHint }: WorkSwitchOptions) {
  const [isOpen, setOpen] = useState(false);
  const [isBusy, setBusy] = useState(false);
  // Fixed when the dialog opens: the assistant may be switched elsewhere before the user confirms.
  const [targetEnabled, setTargetEnabled] = useState(!enabled);
  const { title, description, confirm } = OUTREACH_WORK_SWITCH_COPY[targetEnabled ? 'resume' : 'pause'];
  const applyChange = async () => {
    setBusy(true);
    try {
      if (await toggle(targetEnabled)) setOpen(false);
    } finally {
      setBusy(false);
    }
  };
  return {
    isBusy,
    openDialog: () => {
      if (!enabled && resumeHint) showGlobalToast(resumeHint, 'info');
      setTargetEnabled(!enabled);
      setOpen(true);
    },
    dialog: (
      <ConfirmDialog
        visible={isOpen}
        title={title}
        description={description}
        confirmText={confirm}
        busyText="处理中..."
        onConfirm={applyChange}
        onClose={() => setOpen(false)}
      />
    ),
  };
}
