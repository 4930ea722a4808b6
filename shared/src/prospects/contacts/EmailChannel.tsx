import { CircleQuestionMark, Lock, Mail, RotateCw } from 'lucide-react';
import { useOpenExternalUrl } from '@/design/controls/external-link';
import type { KeyContactCardProps } from './props';
import { channelText } from '../rules/contact-badges';
import { Channel, CopyButton, ChannelButton } from './Channel';
import { ContactUnlockCosts, mailAddress } from './channels';
import styles from './contacts.module.css';
import { formatEmailVerifiedAt } from './email-status';
import { EmailVerificationStatusPopover } from './EmailVerificationStatusPopover';
import status from './status.module.css';
import { StatusMark } from './StatusMark';
import type { ContactActions } from './use-contact-actions';

interface Props extends Pick<KeyContactCardProps, 'contact' | 'canUnlock' | 'onOpenEmailVerificationGuide'> {
  actions: ContactActions;
}

/** A contact's address and its verification status, or the offer to search for one. */
export function EmailChannel({ contact, canUnlock, onOpenEmailVerificationGuide, actions }: Props) {
  const open = useOpenExternalUrl();
  const { email_status, email_verified_at, has_email } = contact;
  const email = channelText(contact.email);
  if (!email)
    return (
      <Channel Icon={Mail}>
        {has_email === false ? (
          <p className={styles.none}>未找到邮箱</p>
        ) : (
          <>
            <ChannelButton
              Icon={Lock}
              label="使用其他付费数据源搜索邮箱"
              price={ContactUnlockCosts.search}
              disabled={!canUnlock}
              isBusy={actions.isBusy('search')}
              busyLabel="搜索中..."
              onClick={actions.search}
            />
            <p className={styles.hint}>该联系人未查询到邮箱，可以尝试使用其他付费数据源进行邮箱搜索</p>
          </>
        )}
      </Channel>
    );
  return (
    <>
      <Channel Icon={Mail}>
        <div className={styles.line}>
          <button
            type="button"
            className={`${styles.address} ${status.statusColor}`}
            data-status={email_status}
            title={email}
            onClick={() => open(mailAddress(email), { showLinkHints: false })}
          >
            {email}
          </button>
          <CopyButton text={email} label="复制邮箱" successText="联系人邮箱已复制到剪贴板" />
        </div>
        <div className={styles.line}>
          <EmailVerificationStatusPopover status={email_status} emailVerifiedAt={email_verified_at}>
            <StatusMark status={email_status} />
          </EmailVerificationStatusPopover>
          {onOpenEmailVerificationGuide ? (
            <button
              type="button"
              className={styles.icon}
              aria-label="邮箱验证说明"
              title="邮箱验证说明"
              onClick={onOpenEmailVerificationGuide}
            >
              <CircleQuestionMark size={14} aria-hidden />
            </button>
          ) : null}
        </div>
      </Channel>
      <div className={styles.verified}>
        <span>上次验证时间: {email_verified_at ? formatEmailVerifiedAt(email_verified_at) : '—'}</span>
        <ChannelButton
          Icon={RotateCw}
          label="重新验证"
          price={ContactUnlockCosts.verify}
          disabled={!canUnlock}
          isBusy={actions.isBusy('verify')}
          onClick={actions.verify}
        />
      </div>
    </>
  );
}
