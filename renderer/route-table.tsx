import type { ComponentType } from 'react';
import { lazyPart } from '@/platform/lazy-part';
import {
  CHAT_ROUTE_PATTERN,
  KNOWLEDGE_BASE_REPORT_PATTERN,
  NAVIGATION_ROUTES as PATHS,
} from '@/routing/paths';
import type { RouteEntry, RouterConfig } from '@/routing/router';
import { placeholderScreen } from './placeholder-screen';

type Loader = () => Promise<{ default: ComponentType }>;
type RouteKey = keyof typeof PATHS;
type Row = [key: RouteKey, requiresAuth: boolean, title: string, screen?: Loader];

const knowledgeBase: Loader | undefined = undefined;
const outreachDetail: Loader | undefined = undefined;

/** Every screen of the client. A row without a screen shows its title until its domain brings one. */
const ROWS: readonly Row[] = [
  ['LOGIN', false, '登录', () => import('@/shell/sign-in/page/LoginPage')],
  ['LOGIN_FORM', false, '登录表单', () => import('@/shell/sign-in/phone/LoginForm')],
  ['OTP_CODE', false, 'OTP验证码', () => import('@/shell/sign-in/phone/OtpCode')],
  ['EMAIL', true, '邮件'],
  ['SHARING', false, '分享', () => import('@/chat/sharing/SharingPage')],
  ['SHARING_FILE', false, '分享文件'],
  ['CHAT', false, '聊天', () => import('@/chat/window/ChatPage')],
  ['CUSTOMER', true, '客户'],
  ['CUSTOMER_CHAT_CARD', true, '潜客列表'],
  ['CUSTOMER_TAG_MANAGE_MODAL', true, '管理标签'],
  ['CUSTOMER_COMPANY_DETAIL', true, '潜客详情'],
  ['CUSTOMER_COMPANY_DETAIL_IN_CHAT', true, '潜客详情'],
  ['CREDIT_MODAL', true, '会员中心'],
  ['CREDIT_DETAIL', true, '积分详情'],
  ['FILE', true, '文件', () => import('./LegacyFileRedirect')],
  ['MOBILE_USER_MENU', true, '我的'],
  ['MOBILE_PROFILE_FORM', true, '个人资料'],
  ['MOBILE_ACCOUNT_SECURITY', true, '账号与安全'],
  ['MOBILE_NOTIFICATION_SETTINGS', true, '通知设置'],
  ['MOBILE_STORAGE', true, '存储'],
  ['MOBILE_ABOUT_UZO', true, '关于澜策'],
  ['PRIVACY', false, '隐私政策'],
  ['TERMS', false, '服务条款'],
  ['DOWNLOAD', false, '下载'],
  ['PAID_AGGREMENT', false, '付费协议'],
  ['NOT_FOUND', false, '页面未找到', () => import('./NotFound')],
  ['ALGO', false, '算法备案公示说明'],
  ['COMPLAINT_GUIDELINES', false, '投诉指南'],
  ['TEAM', true, '团队管理'],
  ['TEAM_POINTS', true, '积分详情'],
  ['AGENT', true, '智能体'],
  ['OUTREACH', true, '智能触达'],
  ['OUTREACH_NEW', true, '新建触达任务', outreachDetail],
  ['OUTREACH_DETAIL', true, '触达任务配置', outreachDetail],
  ['BGCHECK', true, '客户背调'],
  ['INBOX', true, '消息中心', () => import('@/shell/inbox/MessageCenterPage')],
  ['KNOWLEDGE_BASE', false, '企业档案', knowledgeBase],
  ['KNOWLEDGE_BASE_WIKI', false, '知识目录', knowledgeBase],
  ['KNOWLEDGE_BASE_FILES', false, '文件管理', knowledgeBase],
  ['KNOWLEDGE_BASE_REPORT', true, '报告预览'],
  ['KNOWLEDGE_BASE_DELIVERABLES', false, '业务档案', knowledgeBase],
  ['KNOWLEDGE_BASE_BUILDS', false, '整理记录', knowledgeBase],
  ['KNOWLEDGE_BASE_SEARCH', false, '搜索档案', knowledgeBase],
];

/** Routes with the same loader share one component, so moving between them keeps the screen mounted. */
const screens = new Map<Loader, ReturnType<typeof lazyPart<object>>>();
function screenOf(title: string, load: Loader | undefined): Pick<RouteEntry, 'component' | 'preload'> {
  if (!load) return { component: placeholderScreen(title) };
  const screen = screens.get(load) ?? lazyPart(async () => (await load()).default);
  screens.set(load, screen);
  return { component: screen, preload: screen.preload };
}

/** These take a parameter after the path that leads to them. */
const PATTERNS: Partial<Record<RouteKey, string>> = {
  CHAT: CHAT_ROUTE_PATTERN,
  KNOWLEDGE_BASE_REPORT: KNOWLEDGE_BASE_REPORT_PATTERN,
};
/** CUSTOMER_CHAT_CARD is the route "CustomerChatCard". */
const nameOf = (key: RouteKey): string =>
  key.toLowerCase().replace(/(?:^|_)([a-z])/g, (_, letter: string) => letter.toUpperCase());
export const ROUTE_NAMES = Object.fromEntries(ROWS.map(([key]) => [key, nameOf(key)]));

export const createSharedRouteConfig = (): RouteEntry[] =>
  ROWS.map(([key, requiresAuth, title, load]) => ({
    name: nameOf(key),
    path: PATTERNS[key] ?? PATHS[key],
    requiresAuth,
    title,
    ...screenOf(title, load),
  }));
export const createWebRouteConfig = createSharedRouteConfig;

export const createSimpleDesktopRouteConfig = (): RouterConfig => ({
  routes: createWebRouteConfig(),
  initialRoute: PATHS.CHAT,
  fallbackRoute: PATHS.NOT_FOUND,
});
