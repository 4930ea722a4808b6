/** Every event that travels over the cross-platform bus, with what it carries. */
export interface ComposerQuote {
  type: 'company_basic';
  id: number;
  display_name: string;
}

type Empty = Record<string, never> | undefined;

export interface CrossPlatformEvents {
  'chat:streamDone': { chatId: number };
  background_check_quota_refresh: Empty;
  credit_done: Empty;
  'chat:titleUpdated': { chatId: number; title: string };
  'chat:openConversation': { chatId: number };
  'chat:deleted': { chatId: number };
  'chat:startNewConversation': undefined;
  /** `byAnswer`: an answer has brought it; nobody has pressed anything. */
  'chat:reportPreviewOpen': {
    chatId: number;
    mid?: string;
    reportKey?: string;
    reportName?: string;
    byAnswer?: boolean;
  };
  'chat:agentSettingsOpen': { chatId: number };
  'chat:chatCardMetadataSync': { chatId: number; chatCardId: number; chatCardName: string };
  'chat:chatCardSidebarOpen': {
    chatId: number;
    chatCardId: number;
    chatCardName: string;
    byAnswer?: boolean;
  };
  'chat:companyBasicDetailOpen': { chatId: number; companyId: number; title: string };
  'chat:tendataSidebarOpen': { chatId: number; messageId: string; title: string; action?: unknown };
  'chat:composerAddQuotes': { quotes: ComposerQuote[] };
  setPrebuildPrompt: { prompt: string; revealComposer?: boolean };
  sendPrebuildPrompt: { prompt: string };
  'customer:refreshCompanies': Empty;
  'customer:cancelCompaniesRefresh': Empty;
  'customer:refreshCompanyBasic': { id: number };
  'customer:adminFiltersChanged': Record<string, unknown>;
  'navigation:detailSidebarOpen': { rightPanelWidth?: number };
  'login:bindPhone': Empty;
  'outreach:refreshPool': { agentId?: number };
  'outreach:workbenchScopeChange': { agentId: number | null; tab?: string };
  'outreach:workbenchTabChange': { tab: string };
  'outreach:workbenchOpenConfig': { agentId: number; focusField?: 'email_account' };
  'ios:wechatBlocksIosPurchase': Empty;
  'ios:appleSubscriptionBound': Empty;
  'chat:onboardingPhaseChanged': { phase: string };
  'chat:onboardingReplayComplete': { chatId: number };
  'chat:onboardingStep4TargetReady': { chatId: number; chatCardId: number; chatCardName: string };
  'chat:onboardingStep6TargetReady': { ready: boolean };
  'chat:onboardingEmptyStepsFinished': { finished: boolean };
  'chat:onboardingTriggerFirstQuote': Empty;
  'chat:onboardingReturnToChatDetail': Empty;
  'chat:onboardingOpenChatCardList': { chatId: number; chatCardId: number; chatCardName: string };
  'chat:onboardingScrollToBottom': Empty;
}

export const BACKGROUND_CHECK_QUOTA_REFRESH_EVENT = 'background_check_quota_refresh';
export const CHAT_COMPOSER_ADD_QUOTES_EVENT = 'chat:composerAddQuotes';
export const CUSTOMER_REFRESH_COMPANIES_EVENT = 'customer:refreshCompanies';
export const CUSTOMER_CANCEL_COMPANIES_REFRESH_EVENT = 'customer:cancelCompaniesRefresh';
export const CUSTOMER_REFRESH_COMPANY_BASIC_EVENT = 'customer:refreshCompanyBasic';
export const CUSTOMER_ADMIN_FILTERS_CHANGED = 'customer:adminFiltersChanged';
export const OUTREACH_POOL_REFRESH_EVENT = 'outreach:refreshPool';
export const WECHAT_BLOCKS_IOS_PURCHASE_EVENT = 'ios:wechatBlocksIosPurchase';
export const APPLE_SUBSCRIPTION_BOUND_EVENT = 'ios:appleSubscriptionBound';
/** These two travel through `appEventEmitter`. */
export const PROSPECT_GROUP_COUNTS_CHANGED = 'ProspectGroupCountsChanged';
export const OUTREACH_ACCOUNTS_CHANGED = 'OutreachAccountsChanged';
