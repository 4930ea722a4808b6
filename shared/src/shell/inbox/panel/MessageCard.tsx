/*
 * Renders one message as a list item: avatar, heading, company, content and the actions that are
 * still possible. The card looks up the assistant in the outreach store and works out the approval
 * once, for the heading and the actions alike. The content is parsed from the message, and presses
 * go to the two callbacks of the caller.
 */
import { ArrowRight, Building2, Check } from 'lucide-react';
import { GeneralPressable } from '@/design/controls/pressable';
import { FigureStrip } from '@/design/screen';
import { isInboxApprovalEvent, isInboxGeneralCategory } from '@/outreach/inbox-events';
import { useOutreachContext } from '@/outreach/store';
import { formatUtcToLocal } from '@/platform/time';
import type { InboxMessage, InboxMessageId } from '../api';
import { MarkReadButton } from './MarkReadButton';
import { parseBullets, parseCompanyName, parseOverview, resolveCardBody } from './message-content';
import { MessageAvatar } from './MessageAvatar';
import styles from './panel.module.css';

/**
 * Both results are passed back to the buttons, and the one that marks as read waits for its own
 * before it can be pressed again.
 */
export interface MessageActions {
  /**
   * Takes a list, although a card passes only its own id.
   */
  onMarkRead: (ids: InboxMessageId[]) => unknown;
  onOpenDetail: (message: InboxMessage) => unknown;
}

export function MessageCard({ message, ...actions }: { message: InboxMessage } & MessageActions) {
  // Undefined until the assistants are loaded, or if none has this id; the card then shows no
  // name, and the avatar relies on the message alone.
  const agent = useOutreachContext((state) => state.agents.find(({ id }) => id === message.agent_id));
  // Both conditions count: an approved state on any other event changes nothing.
  const isApproved = isInboxApprovalEvent(message.event_key) && message.approval_state === 'approved';
  const company = parseCompanyName(message);
  // `|| undefined` removes the data attributes when they do not apply. React would write false as
  // the text "false", and a style that asks only for the attribute would still match.
  return (
    <li className={styles.card} data-read={message.is_read || undefined}>
      <MessageAvatar message={message} {...(agent && { agent })} />
      <div className={styles.content}>
        <header>
          <h3 data-approved={isApproved || undefined}>
            {message.title}
            {isApproved ? <span>（已审批）</span> : null}
          </h3>
          <span className={styles.agent}>{agent?.name.trim()}</span>
          <time>{formatUtcToLocal(message.created_at)}</time>
        </header>
        {company ? (
          <p className={styles.company}>
            <Building2 size={16} aria-hidden />
            <span>{company}</span>
          </p>
        ) : null}
        <MessageContent message={message} />
        <Actions message={message} isApproved={isApproved} {...actions} />
      </div>
    </li>
  );
}

/** Shows figures and bullet points; the text only if there are neither. */
function MessageContent({ message }: { message: InboxMessage }) {
  const figures = parseOverview(message);
  const points = parseBullets(message);
  // The text is not even resolved when there are figures or points, so a message with a single
  // bullet point shows that point alone.
  const body = figures.length || points.length ? '' : resolveCardBody(message);
  return (
    <>
      {figures.length ? <FigureStrip figures={figures} /> : null}
      {points.length ? (
        <ul className={styles.points}>
          {points.map(({ title, content }) => (
            <li key={title + content}>
              {title ? <b>{title}：</b> : null}
              {content}
            </li>
          ))}
        </ul>
      ) : null}
      {body ? (
        <p className={styles.body} data-whole={isInboxGeneralCategory(message.category) || undefined}>
          {body}
        </p>
      ) : null}
    </>
  );
}

/**
 * At most one of the approved note and the open button appears, and neither for a general message.
 * An unread approval that is already approved thus shows the note and the button to mark it as
 * read.
 */
function Actions({
  message,
  isApproved,
  onMarkRead,
  onOpenDetail,
}: { message: InboxMessage; isApproved: boolean } & MessageActions) {
  // General messages have no target to open, so a button would lead nowhere.
  const canOpen = !isInboxGeneralCategory(message.category);
  return (
    <footer>
      {canOpen && isApproved ? <span className={styles.done}>已审批</span> : null}
      {canOpen && !isApproved ? (
        <GeneralPressable className={styles.open} onPress={() => onOpenDetail(message)}>
          {isInboxApprovalEvent(message.event_key) ? '去审批' : '查看详情'}
          <ArrowRight size={14} aria-hidden />
        </GeneralPressable>
      ) : null}
      {message.is_read ? (
        <span className={styles.read}>
          <Check size={14} aria-hidden />
          已读
        </span>
      ) : (
        <MarkReadButton
          className={styles.read}
          text="标记为已读"
          iconSize={14}
          onPress={() => onMarkRead([message.id])}
        />
      )}
    </footer>
  );
}
