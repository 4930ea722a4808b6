import { useEffect } from 'react';
import { useToast } from '@/design/theme';
import { prependText } from '@/navigation/drafts';
import { navigationContext } from '@/navigation/navigation-context';

/** Replaces a chat that was deleted elsewhere by a new one, which takes over the text of its composer. */
export function useGoneChat(isGone: boolean): void {
  const navigation = navigationContext.useStoreApi();
  const toast = useToast();
  useEffect(() => {
    if (!isGone) return;
    const { selectedConversation, chatInput, handleNewChat, setChatInput } = navigation.getState();
    setChatInput('', selectedConversation);
    handleNewChat();
    if (chatInput) setChatInput((typed) => prependText(chatInput, typed));
    toast.warning('未找到对应会话，已打开新对话');
  }, [navigation, toast, isGone]);
}
