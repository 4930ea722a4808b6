/** Screen names of the phone apps' own navigation; web pages use `paths.ts`. */
export const MOBILE_ROUTES = {
  EMAIL: { LIST: 'EmailList', DETAIL: 'EmailDetail', MENU: 'EmailMenu', MANAGEMENT: 'EmailManagement' },
  // "Detial" is how the apps spell it.
  CHAT: { LIST: 'ChatList', DETAIL: 'ChatDetail', MENU: 'ChatMenu', CREDIT_DETAIL: 'CreditDetial' },
  FILE: { LIST: 'FileList', DETAIL: 'FileDetail' },
  CUSTOMER: {
    LIST: 'CustomerList',
    CHAT_CARD_LIST: 'CustomerChatCardList',
    TAG_MANAGE: 'CustomerTagManage',
    COMPANY_DETAIL: 'CustomerCompanyDetail',
    COMPANY_DETAIL_IN_CHAT: 'CustomerCompanyDetailInChat',
  },
  AGENT: { LIST: 'AgentList', EDITOR: 'AgentEditor', SCHEDULE: 'ScheduleEditor' },
  OUTREACH: {
    LIST: 'OutreachList',
    DETAIL: 'OutreachDetail',
    PROSPECT_DETAIL: 'OutreachProspectDetail',
    ASSISTANT: 'OutreachAssistant',
    MESSAGE_CENTER: 'OutreachMessageCenter',
    ACCOUNTS: 'OutreachAccounts',
  },
  PROFILE: {
    LIST: 'ProfileMenu',
    USER: 'UserMenu',
    ACCOUNT_SECURITY: 'AccountSecurity',
    NOTIFICATION_SETTINGS: 'NotificationSettings',
    STORAGE: 'Storage',
    ABOUT: 'About',
    FEATURE_INTRO: 'FeatureIntro',
    TERMS: 'Terms',
    PRIVACY: 'Privacy',
    ALGO: 'Algo',
    COMPLAINT_GUIDELINE: 'ComplaintGuideline',
  },
  LOGIN: 'Login',
  LOGIN_FORM: 'LoginForm',
  OTP_CODE: 'OtpCode',
  INVITATION_CODE: 'InvitationCode',
  REGISTRATION: 'Registration',
} as const;

/** The tab with the customer screens; they are opened through it, with the parameter `screen`. */
export const MOBILE_NAVIGATOR = { CUSTOMER: 'CustomerTab' } as const;
