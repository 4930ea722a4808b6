declare module '@/platform/event-map' {
  interface CrossPlatformEvents {
    'outreach:refreshPool': { agentId?: number };
    'outreach:workbenchScopeChange': { agentId: number | null; tab?: string };
    'outreach:workbenchTabChange': { tab: string };
    'outreach:assistantDeleted': { agentId: number };
    'outreach:workbenchOpenConfig': { agentId: number; focusField?: 'email_account' };
  }
}

export const OUTREACH_POOL_REFRESH_EVENT = 'outreach:refreshPool';
/** Sent through `appEventEmitter`, not as a cross-platform event. */
export const OUTREACH_ACCOUNTS_CHANGED = 'OutreachAccountsChanged';
