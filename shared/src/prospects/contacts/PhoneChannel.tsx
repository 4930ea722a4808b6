import { ExternalLink, Lock, MessageCircle, Phone, ShieldCheck } from 'lucide-react';
import { Button } from '@/design/controls/button';
import { useOpenExternalUrl } from '@/design/controls/external-link';
import type { ProspectKeyContact } from '../data/key-contact';
import { channelText } from '../rules/contact-badges';
import { contactWhatsappLabel } from '../rules/contact-channels';
import { Channel, CopyButton, ChannelButton } from './Channel';
import { ContactUnlockCosts, phoneOf, whatsappAddress, whatsappStateOf } from './channels';
import styles from './contacts.module.css';
import { formatEmailVerifiedAt } from './email-status';
import status from './status.module.css';
import type { ContactActions } from './use-contact-actions';

interface Props {
  contact: ProspectKeyContact;
  canUnlock: boolean;
  actions: ContactActions;
}

/** A contact's number and its WhatsApp status, or the offer to get the number. */
export function PhoneChannel({ contact, canUnlock, actions }: Props) {
  const { phone, displayPhone } = phoneOf(contact);
  if (!phone)
    return (
      <Channel Icon={Phone}>
        {canUnlock ? (
          <ChannelButton
            Icon={Lock}
            label="获取手机号"
            price={ContactUnlockCosts.reveal}
            isBusy={actions.isBusy('reveal')}
            onClick={actions.reveal}
          />
        ) : (
          <p className={styles.none}>暂无手机号</p>
        )}
      </Channel>
    );
  return (
    <Channel
      Icon={Phone}
      action={<WhatsappAction contact={contact} canUnlock={canUnlock} actions={actions} />}
    >
      <div className={styles.line}>
        <span className={styles.number}>{displayPhone}</span>
        <CopyButton text={displayPhone} label="复制手机号" successText="手机号已复制到剪贴板" />
      </div>
      <WhatsappState contact={contact} />
    </Channel>
  );
}

const STATUS_COLORS = { confirmed: 'valid', not_registered: 'invalid', unknown: 'unknown' };

function WhatsappState({ contact }: { contact: ProspectKeyContact }) {
  const state = whatsappStateOf(contact);
  if (!state) return null;
  const checkedAt = contact.whatsapp_checked_at;
  return (
    <p className={`${styles.state} ${status.statusColor}`} data-status={STATUS_COLORS[state]}>
      {state === 'confirmed' ? <ShieldCheck size={12} aria-hidden /> : null}
      {contactWhatsappLabel(state)}
      {checkedAt ? ` · ${formatEmailVerifiedAt(checkedAt)}` : null}
    </p>
  );
}

function WhatsappAction({ contact, canUnlock, actions }: Props) {
  const open = useOpenExternalUrl();
  const account = channelText(contact.whatsapp);
  if (account)
    return (
      <Button
        size="small"
        className={styles.action}
        aria-label="打开 WhatsApp 聊天"
        onClick={() => open(whatsappAddress(contact))}
      >
        <MessageCircle size={14} aria-hidden />
        打开 WhatsApp
        <ExternalLink size={12} aria-hidden />
      </Button>
    );
  return canUnlock ? (
    <ChannelButton
      Icon={MessageCircle}
      label="验证 WhatsApp"
      isBusy={actions.isBusy('check')}
      onClick={actions.check}
    />
  ) : null;
}
