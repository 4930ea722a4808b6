import { useCallback } from 'react';
import { useAuthStore } from '@/core/auth';
import { useOutreachContext } from '@/outreach/store';
import { openLoginGate } from '@/routing/login-gate';
import { navigation } from '@/routing/navigation';
import { useNavigationContext } from '@/navigation/navigation-context';
import { mainSidebarVisibility } from '../visibility';
import type { SectionId } from '@/routing/router';
import type { MainEntry } from './main-entries';

/** Areas that guests can open. */
const OPEN_TO_GUESTS: readonly SectionId[] = ['chat', 'knowledgeBase', 'file'];
/** Chats dock the sidebar only after a press here, not by their address. */
const DOCKS_SIDEBAR: readonly SectionId[] = ['chat', 'knowledgeBase', 'file', 'customer'];

/** Opens an area. The highlight follows the address, not the press. */
export function usePressEntry(): (entry: MainEntry) => void {
  const auth = useAuthStore();
  const refreshConversations = useNavigationContext((state) => state.refreshConversations);
  const refreshAgents = useOutreachContext((state) => state.refreshAgents);
  return useCallback(
    ({ id, route }) => {
      if (!auth.getState().isAuthenticated && !OPEN_TO_GUESTS.includes(id)) return openLoginGate();
      if (id === 'chat') void refreshConversations(false);
      if (id === 'outreach') void refreshAgents();
      navigation.navigate(route);
      if (DOCKS_SIDEBAR.includes(id)) mainSidebarVisibility.setVisibleTemporarily(true);
    },
    [auth, refreshConversations, refreshAgents],
  );
}
