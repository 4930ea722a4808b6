import { MessageCirclePlus } from 'lucide-react';
import { GeneralPressable } from '@/design/controls/pressable';
import { navigationContext, useNavigationContext } from '@/navigation/navigation-context';
import { createTempChatConversation } from '@/navigation/new-chat';
import { SearchField } from '../SearchField';
import { ChatNav } from './ChatNav';
import styles from './chats.module.css';
import { MemberFilter } from './MemberFilter';

export function ChatSection({ onNewChat }: { onNewChat: (() => void) | undefined }) {
  const isAtOwnChats = useNavigationContext(
    ({ selectedOrgMemberUserId: member, userInfo }) => !member || member === userInfo?.user_id,
  );
  const navigationStore = navigationContext.useStoreApi();
  const openNewChat = () => {
    const { onConversationSelect, onFileSelect } = navigationStore.getState();
    onConversationSelect(createTempChatConversation());
    onFileSelect(null);
  };
  return (
    <>
      <MemberFilter placeholder="查看其他成员对话" onChange={openNewChat} />
      {onNewChat && isAtOwnChats ? (
        <GeneralPressable className={styles.newChat} onPress={onNewChat}>
          <MessageCirclePlus size={16} aria-hidden /> 新对话
        </GeneralPressable>
      ) : null}
      <SearchField placeholder="搜索对话..." />
      <ChatNav />
    </>
  );
}
