import { Mail } from 'lucide-react';
import type { DialogOf } from '../board/dialog';
import { useSharedBoardProps } from '../layout/shared-props';
import { ConfirmFrame, InfoCard } from './ConfirmFrame';
import styles from './confirm.module.css';
import { useDialog } from './use-dialog';

/** Asks the user to connect a mailbox, without which nothing can be sent. */
export function BindMailboxPromptModal({ dialog: { agentId, agentName } }: { dialog: DialogOf<'mailbox'> }) {
  const { isOwn, onOpenConfig } = useSharedBoardProps();
  const { close } = useDialog();
  const canConnect = isOwn(agentId);
  return (
    <ConfirmFrame
      title="请先绑定发信邮箱"
      width={460}
      confirmText={canConnect ? '去配置邮箱' : '查看配置'}
      onCancel={close}
      onConfirm={() => {
        close();
        onOpenConfig(agentId, { focusField: 'email_account' });
      }}
    >
      <InfoCard title="还没有可用的发信邮箱" Icon={Mail}>
        <p>
          {agentName ? (
            <>
              「<b>{agentName}</b>」的
            </>
          ) : null}
          开发信需要一封可用的发信邮箱才能发出。
          {canConnect ? (
            <>
              点「去配置邮箱」会打开该助手的<b>「渠道与账号」</b>，绑定并保存后回来批准即可发送。
            </>
          ) : (
            '只有该助手的负责人能绑定，请对方绑定后再批准。'
          )}
        </p>
      </InfoCard>
      <p className={styles.tip}>任务不会因为没绑邮箱而暂停；绑定前，全自动模式也会停在发送前等你完成配置。</p>
    </ConfirmFrame>
  );
}
