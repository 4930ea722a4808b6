/*
 * Shows who a message comes from, with a dot while it is unread. Messages of the general category
 * get the service's logo, others the avatar of their assistant if they carry a numeric id.
 */
import { AgentAvatar } from '@/design/icons-product';
import { resolveOutreachAvatarId } from '@/outreach/model/assistant-avatar';
import { isInboxGeneralCategory } from '@/outreach/inbox-events';
import type { OutreachAssistant } from '@/outreach/model/assistant';
import { getLocalImageSource } from '@/platform/local-image';
import type { InboxMessage } from '../api';
import styles from './panel.module.css';

/** The picture of the sender: the service, an assistant, or a default one. */
export function MessageAvatar({ message, agent }: { message: InboxMessage; agent?: OutreachAssistant }) {
  // The address in the message comes first; the loaded assistant only fills in where that is
  // missing or empty.
  const { agent_id: id, agent_avatar_url: avatarUrl, is_read } = message;
  const isGeneral = isInboxGeneralCategory(message.category);
  // Used for general messages and for those without a numeric assistant id.
  const picture = isGeneral ? 'vostrel/vostrel_logo_2x.png' : 'inbox/message_avatar.png';
  return (
    <span className={styles.avatar}>
      {!isGeneral && typeof id === 'number' ? (
        <AgentAvatar
          avatarUrl={resolveOutreachAvatarId({ id, avatar_url: avatarUrl || agent?.avatar_url })}
          size={48}
          borderRadius={12}
        />
      ) : (
        <img src={getLocalImageSource(picture).uri} alt="" />
      )}
      {is_read ? null : <i role="img" aria-label="未读" />}
    </span>
  );
}
