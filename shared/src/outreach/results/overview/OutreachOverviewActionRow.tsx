import { ArrowLeft, ArrowRight, Mail } from 'lucide-react';
import { useMemo, useState } from 'react';
import { Button } from '@/design/controls/button';
import { withBreaks } from '@/design/controls/text/with-breaks';
import { mailToText } from '@/design/mail-html/sanitize';
import { WebRichTextViewer } from '@/design/mail-html/viewer';
import { OutreachBilingualSegments, useOutreachBilingual } from '../../bilingual';
import { OutreachEmailAddressPill } from '../../parts/OutreachEmailAddressPill';
import { OutreachEmailRecordLinkButton } from '../../parts/OutreachEmailRecordLinkButton';
import { OutreachEmailTrackingBadge } from '../../parts/OutreachEmailTrackingBadge';
import type { OverviewContactCardSpec } from './OutreachOverviewContactCard';
import { ContactHover } from './ContactHover';
import type { OutreachOverviewAction } from './data';
import styles from './progress.module.css';
import {
  canOpenOverviewEmailRecord,
  isInbound,
  isPastMail,
  resolveOverviewActionEmailAddress,
  resolveOverviewActionEmailBadge,
  resolveOverviewEmailRecordId,
} from './action-mail';

export interface ActionRowProps {
  action: OutreachOverviewAction;
  /** Asks the assistant to change this mail, in the chat about the plan. */
  onEdit?: ((action: OutreachOverviewAction) => void) | undefined;
  onResend?: ((action: OutreachOverviewAction) => void) | undefined;
  isResending: boolean;
  /** Details of the contact, if known. */
  contact: OverviewContactCardSpec | null;
  /** Missing if 发信记录 is disabled for the user. */
  onOpenEmailRecords?: ((recordId: number | null) => void) | undefined;
}

const canResend = (action: OutreachOverviewAction): boolean =>
  action.action === 'email.send_mail' &&
  action.state === 'failed' &&
  Boolean(action.workflow_id?.trim() && action.step_key?.trim());

/** Failed mails can be changed before they are sent again. */
const canEdit = (action: OutreachOverviewAction): boolean =>
  canResend(action) || !(isPastMail(action) || ['sending', 'cancelled'].includes(action.state ?? ''));

/** An executed or planned action, or a customer's reply. */
export function OutreachOverviewActionRow(props: ActionRowProps) {
  const { action, onEdit, onResend, isResending, contact, onOpenEmailRecords } = props;
  const [isOpen, setOpen] = useState(false);
  const isReply = isInbound(action);
  const label = action.action_label || '触达动作';
  const name = action.contact_name?.trim() || '—';
  const jobTitle = action.contact_title?.trim();
  const content = action.full_text?.trim() || action.preview_text?.trim() || '';
  const badge = resolveOverviewActionEmailBadge(action);
  const Arrow = isReply ? ArrowLeft : ArrowRight;
  return (
    <li className={styles.row} data-reply={isReply || undefined}>
      <div className={styles.contact}>
        <ContactHover card={contact}>
          <b>{name}</b>
          {jobTitle ? ` · ${jobTitle}` : null}
        </ContactHover>
      </div>
      <div className={styles.chips}>
        {!isReply && action.sequence_no ? <span>第{action.sequence_no}封</span> : null}
        <span>
          <Mail size={12} aria-hidden />
          {action.channel_label || '其他'}
        </span>
        <span data-answered={action.state === 'responded' || undefined} data-action>
          <Arrow size={12} aria-hidden />
          {action.dialogue_label || label}
        </span>
      </div>
      <OutreachEmailAddressPill email={resolveOverviewActionEmailAddress(action)} />
      <p className={styles.title}>{action.title || label}</p>
      {action.description?.trim() ? <p className={styles.note}>{action.description.trim()}</p> : null}
      {action.time_label || badge ? (
        <p className={styles.time}>
          {action.time_label}
          <OutreachEmailTrackingBadge spec={badge} />
        </p>
      ) : null}
      <footer>
        {action.state_label ? (
          <span className={styles.state} data-state={action.state}>
            {action.state_label}
          </span>
        ) : null}
        <div>
          {content ? (
            <Button size="small" tone="quiet" aria-expanded={isOpen} onClick={() => setOpen(!isOpen)}>
              {isOpen ? '收起内容' : '查看内容'}
            </Button>
          ) : null}
          {!isReply && content && onEdit && canEdit(action) ? (
            <Button size="small" tone="quiet" onClick={() => onEdit(action)}>
              编辑
            </Button>
          ) : null}
          {!isReply && onResend && canResend(action) ? (
            <Button size="small" disabled={isResending} onClick={() => onResend(action)}>
              {isResending ? '发送中…' : '重新发送'}
            </Button>
          ) : null}
          {onOpenEmailRecords && canOpenOverviewEmailRecord(action) ? (
            <OutreachEmailRecordLinkButton
              onPress={() => onOpenEmailRecords(resolveOverviewEmailRecordId(action))}
            />
          ) : null}
        </div>
      </footer>
      {isOpen ? (
        <MailContent subject={action.subject?.trim() ?? ''} content={content} isReply={isReply} />
      ) : null}
    </li>
  );
}

function MailContent({ subject, content, isReply }: { subject: string; content: string; isReply: boolean }) {
  const texts = useMemo(() => [subject, mailToText(content)], [subject, content]);
  const bilingual = useOutreachBilingual(texts);
  const [shownSubject, translated] = bilingual.rows;
  return (
    <div className={styles.content}>
      <header>
        <b>{shownSubject}</b>
        <OutreachBilingualSegments bilingual={bilingual} />
      </header>
      {bilingual.isTranslated ? (
        <p>{withBreaks(translated || texts[1] || '')}</p>
      ) : (
        <WebRichTextViewer value={content} fontSize={13} blocksRemoteImages={isReply} />
      )}
    </div>
  );
}
