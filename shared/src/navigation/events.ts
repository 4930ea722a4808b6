import type { NoPayload } from '@/platform/event-map';

declare module '@/platform/event-map' {
  interface CrossPlatformEvents {
    'chat:titleUpdated': { chatId: number; title: string };
    'chat:openConversation': { chatId: number };
    'chat:deleted': { chatId: number };
    'chat:startNewConversation': undefined;
    'login:bindPhone': NoPayload;
    /** A panel beside the page needs room: the sidebar collapses if there is too little. */
    'navigation:detailSidebarOpen': { rightPanelWidth?: number };
  }
}
