import { Mail } from 'lucide-react';
import { ConfirmFrame, InfoCard } from './ConfirmFrame';
import styles from './confirm.module.css';
import type { BindMailboxPromptModalProps } from './props';

/** Asks the user to connect a mailbox, without which nothing can be sent. */
export function BindMailboxPromptModal({
  visible,
  agentName,
  isOwn = true,
  onCancel,
  onConfirm,
}: BindMailboxPromptModalProps) {
  if (!visible) return null;
  return (
    <ConfirmFrame
      title="请先绑定发信邮箱"
      width={460}
      busyText=""
      confirmText={isOwn ? '去配置邮箱' : '查看配置'}
      onCancel={onCancel}
      onConfirm={onConfirm}
    >
      <InfoCard title="还没有可用的发信邮箱" Icon={Mail}>
        <p>
          {agentName ? (
            <>
              「<b>{agentName}</b>」的
            </>
          ) : null}
          开发信需要一封可用的发信邮箱才能发出。
          {isOwn ? (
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
