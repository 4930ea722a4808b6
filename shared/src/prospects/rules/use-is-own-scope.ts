import type { ChatId } from '@/conversation/types';
import { useAuthContext } from '@/core/auth';
import { belongsToAnother, sameId } from '@/core/ownership';
import { useNavigationContext } from '@/navigation/navigation-context';

/**
 * Whether the visible companies belong to the user, and not to a colleague whom an administrator has selected.
 *
 * @param chatId the chat beside them; a colleague's chat can be open without the colleague being selected, for
 * example after a restart
 */
export function useIsOwnScope(chatId?: ChatId | null): boolean {
  // The session has the id immediately; the user record may load later.
  const userId = useAuthContext(({ authData }) => authData?.userId);
  return useNavigationContext(({ selectedOrgMemberUserId: member, selectedConversation: chat }) => {
    if (member && !sameId(member, userId)) return false;
    return !chat || String(chat.id) !== String(chatId) || !belongsToAnother(chat, userId);
  });
}
