import type { ComponentType } from 'react';
import { lazyPart } from '@/platform/lazy-part';
import {
  CHAT_ROUTE_PATTERN,
  KNOWLEDGE_BASE_REPORT_PATTERN,
  NAVIGATION_ROUTES as PATHS,
} from '@/routing/paths';
import type { RouteEntry, RouterConfig, RouteSurroundings } from '@/routing/router';

type Loader = () => Promise<{ default: ComponentType }>;
type RouteKey = keyof typeof PATHS;
interface RouteOptions extends Partial<RouteSurroundings> {
  /** Accessible without signing in. By default a screen with the business stores requires it. */
  forGuests?: boolean;
  /** The path pattern, for routes with a parameter. */
  path?: string;
}
type Row = [key: RouteKey, title: string, place: RouteOptions, screen: Loader];

const knowledgeBase: Loader = () => import('@/knowledge-base/page/KnowledgeBasePage');
const publicDocument: Loader = () => import('@/account/documents/DocumentPage');
const outreach: Loader = () => import('@/outreach/workbench/shell/OutreachPage');

/**
 * All screens of the client with their surroundings. By default a screen has the business stores, and the
 * sidebar if it belongs to one of its sections.
 */
const ROWS: readonly Row[] = [
  ['LOGIN', '登录', { stores: 'sign-in' }, () => import('@/shell/sign-in/page/LoginPage')],
  ['LOGIN_FORM', '登录表单', { stores: 'sign-in' }, () => import('@/shell/sign-in/phone/LoginForm')],
  ['OTP_CODE', 'OTP验证码', { stores: 'sign-in' }, () => import('@/shell/sign-in/phone/OtpCode')],
  ['EMAIL', '邮件', { section: 'email' }, () => import('@/mailbox/EmailPage')],
  ['SHARING', '分享', { forGuests: true }, () => import('@/chat/sharing/SharingPage')],
  ['SHARING_FILE', '分享文件', { forGuests: true }, () => import('@/chat/sharing/SharingFilePage')],
  [
    'CHAT',
    '聊天',
    { forGuests: true, path: CHAT_ROUTE_PATTERN, section: 'chat' },
    () => import('@/chat/window/ChatPage'),
  ],
  ['CUSTOMER', '客户', { section: 'customer' }, () => import('@/prospects/page/CustomerPage')],
  [
    'CUSTOMER_CHAT_CARD',
    '潜客列表',
    { section: 'customer', frame: 'window' },
    () => import('@/prospects/page/ChatCardPage'),
  ],
  [
    'CUSTOMER_TAG_MANAGE_MODAL',
    '管理标签',
    { phoneTab: 'customer' },
    () => import('@/prospects/grouping/manage/CustomerTagManagePage'),
  ],
  [
    'CUSTOMER_COMPANY_DETAIL',
    '潜客详情',
    { phoneTab: 'customer' },
    () => import('@/prospects/profile/CompanyBasicDetailPage'),
  ],
  [
    'CUSTOMER_COMPANY_DETAIL_IN_CHAT',
    '潜客详情',
    { phoneTab: 'chat' },
    () => import('@/prospects/profile/CompanyBasicDetailPageInChat'),
  ],
  ['CREDIT_MODAL', '会员中心', {}, () => import('@/credit/centre/CreditModalPage')],
  ['CREDIT_DETAIL', '积分详情', {}, () => import('@/credit/ledger/CreditDetailPage')],
  ['FILE', '文件', { section: 'knowledgeBase' }, () => import('./LegacyFileRedirect')],
  [
    'MOBILE_USER_MENU',
    '我的',
    { phoneTab: 'profile' },
    () => import('@/shell/phone-menu/MobileUserMenuPage'),
  ],
  [
    'MOBILE_PROFILE_FORM',
    '个人资料',
    { phoneTab: 'profile' },
    () => import('@/account/phone/MobileProfileFormPage'),
  ],
  [
    'MOBILE_ACCOUNT_SECURITY',
    '账号与安全',
    { phoneTab: 'profile' },
    () => import('@/account/phone/MobileAccountSecurityPage'),
  ],
  [
    'MOBILE_NOTIFICATION_SETTINGS',
    '通知设置',
    { phoneTab: 'profile' },
    () => import('@/account/phone/MobileNotificationSettingsPage'),
  ],
  ['MOBILE_STORAGE', '存储', { phoneTab: 'profile' }, () => import('@/account/phone/MobileStoragePage')],
  [
    'MOBILE_ABOUT_UZO',
    '关于澜策',
    { phoneTab: 'profile' },
    () => import('@/account/phone/about/MobileAboutUzoPage'),
  ],
  ['PRIVACY', '隐私政策', { forGuests: true }, publicDocument],
  ['TERMS', '服务条款', { forGuests: true }, publicDocument],
  ['DOWNLOAD', '下载', { stores: 'none' }, () => import('@/account/download/DownloadPage')],
  ['PAID_AGGREMENT', '付费协议', { forGuests: true }, publicDocument],
  ['NOT_FOUND', '页面未找到', { stores: 'none' }, () => import('./NotFound')],
  ['ALGO', '算法备案公示说明', { forGuests: true }, publicDocument],
  ['COMPLAINT_GUIDELINES', '投诉指南', { forGuests: true }, publicDocument],
  ['TEAM', '团队管理', { section: 'team' }, () => import('@/team/members/TeamManagementPage')],
  ['TEAM_POINTS', '积分详情', { section: 'team' }, () => import('@/team/points/OrgPointsDetailPage')],
  ['AGENT', '智能体', { section: 'agent' }, () => import('@/audiences/AgentPage')],
  ['OUTREACH', '智能触达', { section: 'outreach' }, outreach],
  ['OUTREACH_NEW', '新建触达任务', { section: 'outreach' }, outreach],
  ['OUTREACH_DETAIL', '触达任务配置', { section: 'outreach' }, outreach],
  ['BGCHECK', '客户背调', { section: 'bgcheck' }, () => import('@/bgcheck/page/CustomerSearchPage')],
  ['INBOX', '消息中心', { section: '' }, () => import('@/shell/inbox/MessageCenterPage')],
  ['KNOWLEDGE_BASE', '企业档案', { forGuests: true, section: 'knowledgeBase' }, knowledgeBase],
  ['KNOWLEDGE_BASE_WIKI', '知识目录', { forGuests: true, section: 'knowledgeBase' }, knowledgeBase],
  ['KNOWLEDGE_BASE_FILES', '文件管理', { forGuests: true, section: 'file' }, knowledgeBase],
  [
    'KNOWLEDGE_BASE_REPORT',
    '报告预览',
    { path: KNOWLEDGE_BASE_REPORT_PATTERN, section: 'file' },
    () => import('@/knowledge-base/report/KbReportReaderPage'),
  ],
  ['KNOWLEDGE_BASE_DELIVERABLES', '业务档案', { forGuests: true, section: 'knowledgeBase' }, knowledgeBase],
  ['KNOWLEDGE_BASE_BUILDS', '整理记录', { forGuests: true, section: 'knowledgeBase' }, knowledgeBase],
  ['KNOWLEDGE_BASE_SEARCH', '搜索档案', { forGuests: true, section: 'knowledgeBase' }, knowledgeBase],
];

/**
 * Routes with the same loader share one component, so that the screen stays mounted when navigating between
 * them.
 */
const screens = new Map<Loader, ReturnType<typeof lazyPart<object>>>();
function screenOf(load: Loader): Pick<RouteEntry, 'component' | 'preload'> {
  const screen = screens.get(load) ?? lazyPart(async () => (await load()).default);
  screens.set(load, screen);
  return { component: screen, preload: screen.preload };
}

/** Converts CUSTOMER_CHAT_CARD to "CustomerChatCard". */
const nameOf = (key: RouteKey): string =>
  key.toLowerCase().replace(/(?:^|_)([a-z])/g, (_, letter: string) => letter.toUpperCase());
export const ROUTE_NAMES = Object.fromEntries(ROWS.map(([key]) => [key, nameOf(key)]));

export const createSharedRouteConfig = (): RouteEntry[] =>
  ROWS.map(([key, title, { forGuests, stores = 'business', ...place }, load]) => ({
    name: nameOf(key),
    path: PATHS[key],
    requiresAuth: !forGuests && stores === 'business',
    stores,
    frame: place.section === undefined ? 'window' : 'sidebar',
    title,
    ...place,
    ...screenOf(load),
  }));
export const createWebRouteConfig = createSharedRouteConfig;

export const createSimpleDesktopRouteConfig = (): RouterConfig => ({
  routes: createWebRouteConfig(),
  initialRoute: PATHS.CHAT,
  fallbackRoute: PATHS.NOT_FOUND,
});
