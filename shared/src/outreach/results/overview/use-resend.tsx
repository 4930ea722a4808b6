import { useState } from 'react';
import { GeneralModal } from '@/design/controls/modal';
import { isSafeToRetry } from '@/core/http/read-before-action';
import { showGlobalErrorNotice, useToast } from '@/design/theme';
import { usePendingAction } from '@/platform/pending-action';
import type { OutreachOverviewAction } from './data';
import { checkUnchanged, resend } from './resend';

interface ResendEvents {
  onSent: (stepKey: string) => void;
  /** The mail may have changed since it was displayed. */
  onOutdated: () => void;
}

/** Resends a failed mail after the user's confirmation. */
export function useResend(agentId: number | null, companyId: number, { onSent, onOutdated }: ResendEvents) {
  const toast = useToast();
  const [confirming, setConfirming] = useState<OutreachOverviewAction | null>(null);
  const { pending: busyStepKey = null, run } = usePendingAction<string>(`resend ${agentId} ${companyId}`);
  const send = async (mail: OutreachOverviewAction) => {
    const [workflow, stepKey] = [mail.workflow_id?.trim(), mail.step_key?.trim()];
    if (!workflow || !stepKey || agentId === null) return;
    await run(stepKey, async () => {
      const check = await checkUnchanged(mail, agentId, companyId);
      if (check.error !== undefined) {
        // The check itself has failed, so the mail may be unchanged.
        if (isSafeToRetry(check)) return showGlobalErrorNotice(check, { onRetry: () => send(mail) });
        showGlobalErrorNotice(check);
        return onOutdated();
      }
      const { isSent, message } = await resend(workflow, stepKey, agentId, companyId);
      if (!isSent) return toast.error(message);
      toast.success(message);
      onSent(stepKey);
    });
  };
  const confirm = () => {
    setConfirming(null);
    if (confirming) void send(confirming);
  };
  const dialog = (
    <GeneralModal
      visible={confirming !== null}
      type="confirm"
      title="重新发送这封邮件？"
      description="确认后将向该联系人重新发送这封邮件。"
      // Cannot be confirmed while another mail to the company is being sent.
      confirmText={busyStepKey ? '发送中…' : '确认重发'}
      confirmDisabled={busyStepKey !== null}
      onClose={() => setConfirming(null)}
      onConfirm={confirm}
    />
  );
  return { openDialog: setConfirming, stepKey: busyStepKey, dialog };
}
