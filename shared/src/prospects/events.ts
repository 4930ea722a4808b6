import type { NoPayload } from '@/platform/event-map';

declare module '@/platform/event-map' {
  interface CrossPlatformEvents {
    /** With a card, only the companies that an answer has found for it are new. */
    'customer:refreshCompanies': { chatCardId?: number } | undefined;
    'customer:cancelCompaniesRefresh': NoPayload;
    'customer:refreshCompanyBasic': { id: number };
    'customer:adminFiltersChanged': Record<string, unknown>;
  }
}

export const CUSTOMER_REFRESH_COMPANIES_EVENT = 'customer:refreshCompanies';
export const CUSTOMER_CANCEL_COMPANIES_REFRESH_EVENT = 'customer:cancelCompaniesRefresh';
export const CUSTOMER_REFRESH_COMPANY_BASIC_EVENT = 'customer:refreshCompanyBasic';
export const CUSTOMER_ADMIN_FILTERS_CHANGED = 'customer:adminFiltersChanged';
/** Travels through `appEventEmitter`. */
export const PROSPECT_GROUP_COUNTS_CHANGED = 'ProspectGroupCountsChanged';
