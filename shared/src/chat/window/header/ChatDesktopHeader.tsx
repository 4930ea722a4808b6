import { Bot, Building2, Share2 } from 'lucide-react';
import { memo } from 'react';
import { navigationContext } from '@/navigation/navigation-context';
import type { ChatConversation } from '@/navigation/types';
import { useSharingContext } from '@/team/sharing/store';
import { getSelectableIds } from '../model/selectable-ids';
import type { MessageFeed } from '../model/message-feed';
import type { MessageSource } from '../model/message-source';
import type { SidePanelControls } from '../../cards/panel/props';
import { CountBadge } from './CountBadge';
import { FavoriteMenu } from './FavoriteMenu';
import { HeaderAction } from './HeaderAction';
import { HomeLink } from './HomeLink';
import styles from './header.module.css';

/** Returns the chat's name; an agent's chat has the agent's name. */
function chatTitle(chat: ChatConversation | null, isAgentChat: boolean): string {
  return (isAgentChat && chat?.agent_name) || chat?.name || chat?.inquirer_name || '新对话';
}

interface ChatDesktopHeaderProps {
  variant: 'normal' | 'sharing' | 'casePreview';
  conversation: ChatConversation | null;
  isAgentChat: boolean;
  isFavoriteView: boolean;
  source: MessageSource;
  panel: SidePanelControls;
}

/** Header over the messages: the chat's name, and actions for the whole chat. */
export const ChatDesktopHeader = memo(function ChatDesktopHeader(props: ChatDesktopHeaderProps) {
  const { variant, conversation, isAgentChat } = props;
  const title = chatTitle(conversation, isAgentChat);
  const details = [conversation?.inquirer_company_name, conversation?.inquirer_country].filter(Boolean);
  return (
    <header className={`${styles.header} draggable-header`} data-variant={variant}>
      {variant === 'sharing' ? (
        <HomeLink />
      ) : (
        <>
          {variant === 'casePreview' ? <span className={styles.side} /> : null}
          <div className={styles.middle}>
            <h1 className={styles.title} title={title}>
              {title}
            </h1>
            {details.length ? (
              <p className={styles.details}>
                {details.map((detail) => (
                  <span key={detail}>{detail}</span>
                ))}
              </p>
            ) : null}
          </div>
        </>
      )}
      <div className={styles.side}>
        {variant === 'normal' ? <Actions {...props} /> : <SharedProspects panel={props.panel} />}
      </div>
    </header>
  );
});

function Actions({ isFavoriteView, isAgentChat, source, panel }: ChatDesktopHeaderProps) {
  if (isFavoriteView) return <FavoriteMenu />;
  return (
    <>
      {source.phase === 'ready' ? <Share feed={source.feed} /> : null}
      {panel.prospects ? (
        <HeaderAction name="潜客列表" icon={Building2} onPress={panel.handleOpenCurrentChatCardSidebar}>
          <CountBadge count={panel.prospects.count} />
        </HeaderAction>
      ) : null}
      {isAgentChat ? (
        <HeaderAction name="智能体配置" icon={Bot} onPress={panel.handleToggleAgentSidebar} />
      ) : null}
    </>
  );
}

/** Starts selecting messages for a share link, with all of them selected; a second press cancels. */
function Share({ feed }: { feed: MessageFeed }) {
  const navigationStore = navigationContext.useStoreApi();
  const isSelecting = useSharingContext((state) => state.chatSharingMode);
  const setSelecting = useSharingContext((state) => state.setChatSharingMode);
  const toggle = () => {
    navigationStore.getState().setSelectedMessages(getSelectableIds(feed.read()));
    setSelecting(!isSelecting);
  };
  return <HeaderAction name="分享对话" icon={Share2} size={20} onPress={toggle} />;
}

function SharedProspects({ panel }: Pick<ChatDesktopHeaderProps, 'panel'>) {
  const count = useSharingContext((state) => state.sharingCompanies.length);
  return (
    <HeaderAction
      name="共享的潜客列表"
      hint="潜客列表"
      icon={Building2}
      onPress={panel.handleOpenCurrentChatCardSidebar}
    >
      <CountBadge count={count} />
    </HeaderAction>
  );
}
