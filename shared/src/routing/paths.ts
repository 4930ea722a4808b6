export const CHAT_BASE_PATH = '/chat';
export const CHAT_ROUTE_PATTERN = `${CHAT_BASE_PATH}/:chatId?`;

/**
 * Addresses by name. `renderer/route-table.tsx` lists their screens. Some, such as LOGOUT, have none and lead to "/404"; those
 * called "modal" are pages too.
 */
export const NAVIGATION_ROUTES = {
  LOGIN: '/login',
  LOGOUT: '/logout',
  REGISTER: '/register',
  LOGIN_FORM: '/login-form',
  OTP_CODE: '/otp-code',
  INVITATION_CODE: '/invitation-code',
  HOME: '/',
  EMAIL: '/email',
  SHARING: '/sharing',
  SHARING_FILE: '/sharing-file',
  CHAT: CHAT_BASE_PATH,
  CHAT_CONVERSATION: CHAT_ROUTE_PATTERN,
  CUSTOMER: '/customer',
  CUSTOMER_CHAT_CARD: '/customer/chat-card',
  CUSTOMER_TAG_MANAGE_MODAL: '/customer-tag-manage-modal',
  CUSTOMER_COMPANY_DETAIL: '/customer-company-detail',
  CUSTOMER_COMPANY_DETAIL_IN_CHAT: '/customer-company-detail-in-chat',
  CREDIT_MODAL: '/credit-modal',
  CREDIT_DETAIL: '/credit-detail',
  FILE: '/file',
  REPORT: '/report',
  PROFILE: '/profile',
  APPROVAL: '/approval',
  OPS: '/ops',
  DASHBOARD: '/dashboard',
  MOBILE_USER_MENU: '/mobile-user-menu',
  MOBILE_PROFILE_FORM: '/mobile-profile-form',
  MOBILE_ACCOUNT_SECURITY: '/mobile-account-security',
  MOBILE_NOTIFICATION_SETTINGS: '/mobile-notification-settings',
  MOBILE_STORAGE: '/mobile-storage',
  MOBILE_ABOUT_UZO: '/mobile-about-uzo',
  PRIVACY: '/privacy',
  TERMS: '/terms',
  DOWNLOAD: '/download',
  PAID_AGGREMENT: '/paid-aggrement',
  NOT_FOUND: '/404',
  ALGO: '/algo',
  COMPLAINT_GUIDELINES: '/complaint-guidelines',
  TEAM: '/team',
  TEAM_POINTS: '/team/points',
  AGENT: '/agent',
  OUTREACH: '/outreach',
  OUTREACH_NEW: '/outreach/new',
  OUTREACH_DETAIL: '/outreach/detail',
  BGCHECK: '/bgcheck',
  INBOX: '/inbox',
  KNOWLEDGE_BASE: '/knowledge-base',
  KNOWLEDGE_BASE_WIKI: '/knowledge-base/wiki',
  KNOWLEDGE_BASE_FILES: '/knowledge-base/files',
  KNOWLEDGE_BASE_REPORT: '/knowledge-base/files/report',
  KNOWLEDGE_BASE_DELIVERABLES: '/knowledge-base/deliverables',
  KNOWLEDGE_BASE_BUILDS: '/knowledge-base/builds',
  KNOWLEDGE_BASE_SEARCH: '/knowledge-base/search',
} as const;

export const KNOWLEDGE_BASE_REPORT_PATTERN = `${NAVIGATION_ROUTES.KNOWLEDGE_BASE_REPORT}/:fileId`;

/**
 * `loginRoute` leads to `redirectAfterLogin`, where guests see the sign-in dialog. Its own page only receives sessions from
 * other pages.
 */
export const AUTH_CONFIG = {
  loginRoute: NAVIGATION_ROUTES.LOGIN,
  redirectAfterLogin: NAVIGATION_ROUTES.CHAT,
} as const;
/** The parameter of the address's fragment with such a session. */
export const AUTH_DATA_PARAM = 'auth_data';
