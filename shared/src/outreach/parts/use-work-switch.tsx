import { useState } from 'react';
import { ConfirmDialog } from '@/design/controls/modal';
import { showGlobalToast } from '@/design/theme';
import { OUTREACH_WORK_SWITCH_COPY } from '../model/work-state';

/** Pausing and resuming an assistant. Whoever asks opens it with `ask`; what is missing for mails is said before. */
export function useWorkSwitch(
  enabled: boolean,
  toggle: (enabled: boolean) => Promise<boolean>,
  resumeBlocked?: string | null,
) {
  const [isOpen, setOpen] = useState(false);
  const [isBusy, setBusy] = useState(false);
  // The question stays the one that was asked, also when somebody else has switched the assistant meanwhile.
  const [wanted, setWanted] = useState(!enabled);
  const { title, description, confirm } = OUTREACH_WORK_SWITCH_COPY[wanted ? 'resume' : 'pause'];
  const switchOver = async () => {
    setBusy(true);
    try {
      if (await toggle(wanted)) setOpen(false);
    } finally {
      setBusy(false);
    }
  };
  return {
    isBusy,
    ask: () => {
      if (!enabled && resumeBlocked) showGlobalToast(resumeBlocked, 'info');
      setWanted(!enabled);
      setOpen(true);
    },
    dialog: (
      <ConfirmDialog
        visible={isOpen}
        title={title}
        description={description}
        confirmText={confirm}
        busyText="处理中..."
        onConfirm={switchOver}
        onClose={() => setOpen(false)}
      />
    ),
  };
}
