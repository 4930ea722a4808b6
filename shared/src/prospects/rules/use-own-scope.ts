import type { ChatId } from '@/conversation/types';
import { useNavigationContext } from '@/navigation/navigation-context';

/**
 * Whether the companies on show are the user's own, as far as the choice in the shell goes.
 *
 * @param chatId the chat they stand beside: a colleague's can be opened without choosing the colleague, as by a restart
 */
export const useIsOwnScope = (chatId?: ChatId | null): boolean =>
  useNavigationContext(({ selectedOrgMemberUserId: member, userInfo, selectedConversation: chat }) => {
    const owner = chat && String(chat.id) === String(chatId) ? chat.user_id : undefined;
    if (member && member !== userInfo?.user_id) return false;
    return !owner || !userInfo || owner === userInfo.user_id;
  });
