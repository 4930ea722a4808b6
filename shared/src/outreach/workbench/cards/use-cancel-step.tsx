import { useState } from 'react';
import { ConfirmDialog } from '@/design/controls/modal';

/** Cancels a step; asks first if the user has edited its mail, since the edits are lost. */
export function useCancelStep(cancel: (stepKey: string) => void) {
  const [confirmingKey, setConfirmingKey] = useState<string | null>(null);
  const close = () => setConfirmingKey(null);
  return {
    cancelStep: (stepKey: string, hasEdits: boolean) =>
      hasEdits ? setConfirmingKey(stepKey) : cancel(stepKey),
    cancelDialog: (
      <ConfirmDialog
        visible={confirmingKey !== null}
        title="取消这封邮件？"
        description="取消后这封邮件不再发送，你修改过的内容也会一起丢弃，无法恢复。"
        confirmText="取消这封邮件"
        cancelText="继续编辑"
        isDanger
        maxWidth={440}
        onClose={close}
        onConfirm={() => {
          close();
          if (confirmingKey !== null) cancel(confirmingKey);
        }}
      />
    ),
  };
}
