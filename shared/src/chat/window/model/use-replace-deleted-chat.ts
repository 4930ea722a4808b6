import { useEffect } from 'react';
import { useToast } from '@/design/theme';
import { prependText } from '@/navigation/drafts';
import { navigationContext } from '@/navigation/navigation-context';

/** Replaces a deleted chat by a new one and moves the typed text there. */
export function useReplaceDeletedChat(isDeleted: boolean): void {
  const navigationStore = navigationContext.useStoreApi();
  const toast = useToast();
  useEffect(() => {
    if (!isDeleted) return;
    const { selectedConversation, chatInput, handleNewChat, setChatInput } = navigationStore.getState();
    setChatInput('', selectedConversation);
    handleNewChat();
    if (chatInput) setChatInput((typed) => prependText(chatInput, typed));
    toast.warning('未找到对应会话，已打开新对话');
  }, [navigationStore, toast, isDeleted]);
}
