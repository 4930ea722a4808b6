import { useEffect } from 'react';
import { useToast } from '@/design/theme';
import { navigationContext } from '@/navigation/navigation-context';

/** Links of companies, reports and notices may lead to a chat that has been deleted: a new one takes its place. */
export function useGoneChat(isGone: boolean): void {
  const navigation = navigationContext.useStoreApi();
  const toast = useToast();
  useEffect(() => {
    if (!isGone) return;
    navigation.getState().handleNewChat();
    toast.warning('未找到对应会话，已打开新对话');
  }, [navigation, toast, isGone]);
}
