import { ShieldCheck, Zap } from 'lucide-react';
import { useState } from 'react';
import { ConfirmDialog } from '@/design/controls/modal';
import type { OutreachExecutionMode } from '../../model/form';
import { ChoiceCard, ChoiceCards } from '../parts/ChoiceCard';

interface ApprovalCardsProps {
  mode: OutreachExecutionMode;
  readOnly: boolean;
  onChange: (mode: OutreachExecutionMode) => void;
}

/** Selects whether mails need the user's approval. Disabling approval requires confirmation. */
export function ApprovalCards({ mode, readOnly, onChange }: ApprovalCardsProps) {
  const [isConfirming, setConfirming] = useState(false);
  const close = () => setConfirming(false);
  return (
    <>
      <ChoiceCards label="审批模式">
        <ChoiceCard
          active={mode === 'semi_auto'}
          title="半自动审批"
          badge="推荐默认"
          description="生成触达计划后需人工批准入池或发送邮件，精准可控。"
          Icon={ShieldCheck}
          disabled={readOnly}
          onPress={() => {
            if (mode !== 'semi_auto') onChange('semi_auto');
          }}
        />
        <ChoiceCard
          active={mode === 'full_auto'}
          title="全自动执行"
          description="AI 规划通过后自动按工作时段发出邮件，无需逐封点按。"
          Icon={Zap}
          disabled={readOnly}
          onPress={() => {
            if (mode !== 'full_auto') setConfirming(true);
          }}
        />
      </ChoiceCards>
      <ConfirmDialog
        visible={isConfirming}
        title="确认开启全自动发信？"
        description="切换为全自动后，助手生成的开发信将在审批队列自动放行并按工作时段发出，不再等待人工确认。确定现在开启吗？"
        confirmText="确认开启全自动"
        cancelText="保持半自动"
        onClose={close}
        onConfirm={() => {
          close();
          onChange('full_auto');
        }}
      />
    </>
  );
}
