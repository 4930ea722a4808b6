import { NAVIGATION_ROUTES } from '@/routing/paths';

const {
  // Excluded, because screens do not navigate there.
  LOGOUT: _logout,
  HOME: _home,
  SHARING: _sharing,
  SHARING_FILE: _sharingFile,
  CHAT_CONVERSATION: _chatConversation,
  REPORT: _report,
  NOT_FOUND: _notFound,
  KNOWLEDGE_BASE_REPORT: _knowledgeBaseReport,
  MOBILE_ABOUT_UZO: ABOUT_UZO,
  ...named
} = NAVIGATION_ROUTES;

/** The paths that screens navigate to, by name. */
export const ROUTES = { ...named, ABOUT_UZO } as const;

/** The points page when embedded in the web site. */
export const CREDIT_MODAL_EMBEDDED_PATH = `${ROUTES.CREDIT_MODAL}?isMobile=true`;
