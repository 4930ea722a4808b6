import { Mail, TriangleAlert } from 'lucide-react';
import { Button } from '@/design/controls/button';
import { isUsableAccount } from '../../accounts/account-options';
import type { OutreachAccountOption } from '../../accounts/props';
import styles from './core.module.css';

interface MailboxNoticeProps {
  chosenId: number | null;
  /** Undefined until loaded. */
  options: readonly OutreachAccountOption[] | undefined;
  readOnly: boolean;
  onOpenAccounts: () => void;
}

/** Explains what an assistant can do without a usable mailbox. */
export function MailboxNotice({ chosenId, options, readOnly, onOpenAccounts }: MailboxNoticeProps) {
  if (!options) return null;
  const chosen = options.find(({ id }) => id === chosenId);
  // Not broken: a mailbox being verified, or a colleague's, which is missing in the options.
  const isBroken = chosen && !isUsableAccount(chosen) && chosen.status !== 'PENDING';
  if (chosenId !== null && !isBroken) return null;
  const hasUsable = options.some(isUsableAccount);
  const text = isBroken
    ? '当前选中的发信邮箱授权已失效，发信前需重新授权或更换。'
    : hasUsable
      ? '当前未指定发信邮箱，可随时在下拉选择或先生成草稿。'
      : '你还没有绑定可用发信邮箱，先保存计划稍后再绑也完全可以。';
  const Icon = isBroken ? TriangleAlert : Mail;
  return (
    <div className={styles.notice} data-broken={isBroken || undefined}>
      <Icon size={16} aria-hidden />
      <p>{text}</p>
      {readOnly ? null : (
        <Button size="small" onClick={onOpenAccounts}>
          {hasUsable ? '管理邮箱账号' : '去绑定发信邮箱'}
        </Button>
      )}
    </div>
  );
}
