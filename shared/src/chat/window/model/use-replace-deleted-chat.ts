import { useEffect } from 'react';
import { useToast } from '@/design/theme';
import { composerOf } from '../../composer/composer-store';
import { moveDraft } from '../../composer/draft';
import { useOptionalComposerStores } from '../../composer/use-composer-store';

/** Replaces a deleted chat by a new one and moves text, files and companies of its composer there. */
export function useReplaceDeletedChat(isDeleted: boolean): void {
  const stores = useOptionalComposerStores();
  const toast = useToast();
  useEffect(() => {
    if (!isDeleted || !stores) return;
    const composer = composerOf(stores);
    const { selectedConversation: deleted, handleNewChat } = stores.navigation.getState();
    handleNewChat();
    moveDraft(composer, deleted, stores.navigation.getState().selectedConversation);
    toast.warning('未找到对应会话，已打开新对话');
  }, [stores, toast, isDeleted]);
}
