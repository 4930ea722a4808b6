import { lazy, type ComponentType } from 'react';
import {
  CHAT_ROUTE_PATTERN,
  KNOWLEDGE_BASE_REPORT_PATTERN,
  NAVIGATION_ROUTES as PATHS,
} from '@/routing/paths';
import type { RouteEntry, RouterConfig } from '@/routing/router';
import { placeholderScreen } from './placeholder-screen';

type Loader = () => Promise<{ default: ComponentType }>;
type Row = [name: string, path: string, requiresAuth: boolean, title: string, screen?: Loader];

const knowledgeBase: Loader | undefined = undefined;
const outreachDetail: Loader | undefined = undefined;

/** Every screen of the client. A row without a screen shows its title until its domain brings one. */
const ROWS: readonly Row[] = [
  ['Login', PATHS.LOGIN, false, '登录', () => import('@/shell/sign-in/page/LoginPage')],
  ['LoginForm', PATHS.LOGIN_FORM, false, '登录表单', () => import('@/shell/sign-in/phone/LoginForm')],
  ['OtpCode', PATHS.OTP_CODE, false, 'OTP验证码', () => import('@/shell/sign-in/phone/OtpCode')],
  ['Email', PATHS.EMAIL, true, '邮件'],
  ['Sharing', PATHS.SHARING, false, '分享'],
  ['SharingFile', PATHS.SHARING_FILE, false, '分享文件'],
  ['Chat', CHAT_ROUTE_PATTERN, false, '聊天', () => import('@/chat/window/ChatPage')],
  ['Customer', PATHS.CUSTOMER, true, '客户'],
  ['CustomerChatCard', PATHS.CUSTOMER_CHAT_CARD, true, '潜客列表'],
  ['CustomerTagManageModal', PATHS.CUSTOMER_TAG_MANAGE_MODAL, true, '管理标签'],
  ['CustomerCompanyDetail', PATHS.CUSTOMER_COMPANY_DETAIL, true, '潜客详情'],
  ['CustomerCompanyDetailInChat', PATHS.CUSTOMER_COMPANY_DETAIL_IN_CHAT, true, '潜客详情'],
  ['CreditModal', PATHS.CREDIT_MODAL, true, '会员中心'],
  ['CreditDetail', PATHS.CREDIT_DETAIL, true, '积分详情'],
  ['File', PATHS.FILE, true, '文件', () => import('./LegacyFileRedirect')],
  ['MobileUserMenu', PATHS.MOBILE_USER_MENU, true, '我的'],
  ['MobileProfileForm', PATHS.MOBILE_PROFILE_FORM, true, '个人资料'],
  ['MobileAccountSecurity', PATHS.MOBILE_ACCOUNT_SECURITY, true, '账号与安全'],
  ['MobileNotificationSettings', PATHS.MOBILE_NOTIFICATION_SETTINGS, true, '通知设置'],
  ['MobileStorage', PATHS.MOBILE_STORAGE, true, '存储'],
  ['MobileAboutUzo', PATHS.MOBILE_ABOUT_UZO, true, '关于澜策'],
  ['Privacy', PATHS.PRIVACY, false, '隐私政策'],
  ['Terms', PATHS.TERMS, false, '服务条款'],
  ['Download', PATHS.DOWNLOAD, false, '下载'],
  ['PaidAggrement', PATHS.PAID_AGGREMENT, false, '付费协议'],
  ['NotFound', PATHS.NOT_FOUND, false, '页面未找到', () => import('./NotFound')],
  ['Algo', PATHS.ALGO, false, '算法备案公示说明'],
  ['ComplaintGuidelines', PATHS.COMPLAINT_GUIDELINES, false, '投诉指南'],
  ['Team', PATHS.TEAM, true, '团队管理'],
  ['TeamPoints', PATHS.TEAM_POINTS, true, '积分详情'],
  ['Agent', PATHS.AGENT, true, '智能体'],
  ['Outreach', PATHS.OUTREACH, true, '智能触达'],
  ['OutreachNew', PATHS.OUTREACH_NEW, true, '新建触达任务', outreachDetail],
  ['OutreachDetail', PATHS.OUTREACH_DETAIL, true, '触达任务配置', outreachDetail],
  ['Bgcheck', PATHS.BGCHECK, true, '客户背调'],
  ['Inbox', PATHS.INBOX, true, '消息中心', () => import('@/shell/inbox/MessageCenterPage')],
  ['KnowledgeBase', PATHS.KNOWLEDGE_BASE, false, '企业档案', knowledgeBase],
  ['KnowledgeBaseWiki', PATHS.KNOWLEDGE_BASE_WIKI, false, '知识目录', knowledgeBase],
  ['KnowledgeBaseFiles', PATHS.KNOWLEDGE_BASE_FILES, false, '文件管理', knowledgeBase],
  ['KnowledgeBaseReport', KNOWLEDGE_BASE_REPORT_PATTERN, true, '报告预览'],
  ['KnowledgeBaseDeliverables', PATHS.KNOWLEDGE_BASE_DELIVERABLES, false, '业务档案', knowledgeBase],
  ['KnowledgeBaseBuilds', PATHS.KNOWLEDGE_BASE_BUILDS, false, '整理记录', knowledgeBase],
  ['KnowledgeBaseSearch', PATHS.KNOWLEDGE_BASE_SEARCH, false, '搜索档案', knowledgeBase],
];

/** Routes with the same loader share one component, so moving between them keeps the screen mounted. */
const screens = new Map<Loader, ComponentType>();
function screenOf(title: string, load: Loader | undefined): ComponentType {
  if (!load) return placeholderScreen(title);
  const known = screens.get(load) ?? lazy(load);
  screens.set(load, known);
  return known;
}

export const createSharedRouteConfig = (): RouteEntry[] =>
  ROWS.map(([name, path, requiresAuth, title, load]) => ({
    name,
    path,
    requiresAuth,
    title,
    component: screenOf(title, load),
  }));
export const createWebRouteConfig = createSharedRouteConfig;

export const createSimpleDesktopRouteConfig = (): RouterConfig => ({
  routes: createWebRouteConfig(),
  initialRoute: PATHS.CHAT,
  fallbackRoute: PATHS.NOT_FOUND,
});
