import { CHAT_ROUTE_PATTERN, KNOWLEDGE_BASE_REPORT_PATTERN } from '@/routing/paths';

/** The paths, as the route table writes them, whose pages get the business stores and the application frame. */
export const BUSINESS_ROUTE_PATHS: readonly string[] = [
  '/email',
  '/sharing',
  '/sharing-file',
  '/chat',
  CHAT_ROUTE_PATTERN,
  '/customer',
  '/customer/chat-card',
  '/customer-tag-manage-modal',
  '/customer-company-detail',
  '/customer-company-detail-in-chat',
  '/credit-modal',
  '/credit-detail',
  '/file',
  '/mobile-user-menu',
  '/mobile-profile-form',
  '/mobile-account-security',
  '/mobile-notification-settings',
  '/mobile-storage',
  '/mobile-about-uzo',
  '/team',
  '/team/points',
  '/complaint-guidelines',
  '/paid-aggrement',
  '/terms',
  '/privacy',
  '/algo',
  '/agent',
  '/outreach',
  '/outreach/new',
  '/outreach/detail',
  '/bgcheck',
  '/inbox',
  '/knowledge-base',
  '/knowledge-base/wiki',
  '/knowledge-base/files',
  KNOWLEDGE_BASE_REPORT_PATTERN,
  '/knowledge-base/deliverables',
  '/knowledge-base/builds',
  '/knowledge-base/search',
];
export const LOGIN_FLOW_ROUTE_PATHS: readonly string[] = [
  '/login',
  '/login-form',
  '/invitation-code',
  '/otp-code',
  '/register',
];

export const needsBusinessProviders = (path: string): boolean => BUSINESS_ROUTE_PATHS.includes(path);
export const isLoginFlowRoute = (path: string): boolean => LOGIN_FLOW_ROUTE_PATHS.includes(path);
