import { useState } from 'react';
import { GeneralModal } from '@/design/controls/modal';
import { useToast } from '@/design/theme';
import { useUnderWay } from '@/platform/under-way';
import type { OutreachOverviewAction } from './data';
import { resend } from './resend';

/** Sends a mail again that had failed, once the user has confirmed it. `onSent` gets the step. */
export function useResend(agentId: number | null, companyId: number, onSent: (stepKey: string) => void) {
  const toast = useToast();
  const [asked, setAsked] = useState<OutreachOverviewAction | null>(null);
  const { doing: busyStep = null, run } = useUnderWay<string>(`resend ${agentId} ${companyId}`);
  const confirm = async () => {
    const stepKey = asked?.step_key?.trim();
    setAsked(null);
    if (!asked || !stepKey) return;
    await run(stepKey, async () => {
      const result = await resend(asked, agentId, companyId);
      if (!result) return;
      if (!result.isSent) return toast.error(result.message);
      toast.success(result.message);
      onSent(stepKey);
    });
  };
  const dialog = (
    <GeneralModal
      visible={asked !== null}
      type="confirm"
      title="重新发送这封邮件？"
      description="确认后将向该联系人重新发送这封邮件。"
      confirmText={busyStep ? '发送中…' : '确认重发'}
      confirmDisabled={busyStep !== null}
      closable={busyStep === null}
      onClose={() => setAsked(null)}
      onConfirm={() => void confirm()}
    />
  );
  return { ask: setAsked, busyStep, dialog };
}
