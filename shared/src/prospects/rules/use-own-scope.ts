import type { ChatId } from '@/conversation/types';
import { useAuthContext } from '@/core/auth';
import { belongsToAnother, sameId } from '@/core/ownership';
import { useNavigationContext } from '@/navigation/navigation-context';

/**
 * Whether the companies on show are the user's own, as far as the choice in the shell goes.
 *
 * @param chatId the chat they stand beside: a colleague's can be opened without choosing the colleague, as by a restart
 */
export function useIsOwnScope(chatId?: ChatId | null): boolean {
  // The session tells it at once; the user's record may come late.
  const userId = useAuthContext(({ authData }) => authData?.userId);
  return useNavigationContext(({ selectedOrgMemberUserId: member, selectedConversation: chat }) => {
    if (member && !sameId(member, userId)) return false;
    return !chat || String(chat.id) !== String(chatId) || !belongsToAnother(chat, userId);
  });
}
