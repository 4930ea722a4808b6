import type { NoPayload } from '@/platform/event-map';

declare module '@/platform/event-map' {
  interface CrossPlatformEvents {
    /** With a card, only the companies that an answer has found for it are new. */
    'customer:refreshCompanies': { chatCardId?: number } | undefined;
    'customer:cancelCompaniesRefresh': NoPayload;
    'customer:refreshCompanyBasic': { id: number };
  }
}

/** Travels through `appEventEmitter`. */
export const PROSPECT_GROUP_COUNTS_CHANGED = 'ProspectGroupCountsChanged';
