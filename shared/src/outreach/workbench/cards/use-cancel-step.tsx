import { useState } from 'react';
import { ConfirmDialog } from '@/design/controls/modal';

/** Cancelling a mail takes along what the user has written into it: then it is asked for first. */
export function useCancelStep(cancel: (stepKey: string) => void) {
  const [asked, setAsked] = useState<string | null>(null);
  const close = () => setAsked(null);
  return {
    cancelStep: (stepKey: string, hasOwnText: boolean) => (hasOwnText ? setAsked(stepKey) : cancel(stepKey)),
    cancelDialog: (
      <ConfirmDialog
        visible={asked !== null}
        title="取消这封邮件？"
        description="取消后这封邮件不再发送，你修改过的内容也会一起丢弃，无法恢复。"
        confirmText="取消这封邮件"
        cancelText="继续编辑"
        isDanger
        maxWidth={440}
        onClose={close}
        onConfirm={() => {
          close();
          if (asked !== null) cancel(asked);
        }}
      />
    ),
  };
}
