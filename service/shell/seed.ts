import { ACCOUNTS } from '../account/seed';
import { DAY, HOUR, MINUTE } from '../core/clock';
import { defineData } from '../core/world';
import type { FavoriteGroup, Feedback, InboxMessage, PointsNotice, SystemNotice } from './records';

const complete = ACCOUNTS.complete.user_id;

const figure = (label: string, value: number, unit: string) => ({ key: label, label, value, unit });
const about = (company_name: string) => ({ company_name, company: { name: company_name } });

export const inbox = defineData('inbox', ({ ago }): InboxMessage[] => {
  let id = 900;
  const message = (
    since: number,
    event_key: string,
    title: string,
    body: string,
    more: Partial<InboxMessage> = {},
  ): InboxMessage => ({
    id: (id += 1),
    user_id: complete,
    category: 'outreach',
    event_key,
    approval_state: null,
    is_read: false,
    notified: true,
    title,
    body,
    agent_id: 21,
    agent_avatar_url: 'outreach_avatar_01',
    deep_link: '/outreach/detail?agentId=21&tab=prospect_pool',
    created_at: ago(since),
    payload: {},
    ...more,
  });
  const general = { category: 'general', agent_id: null, agent_avatar_url: null, deep_link: null } as const;
  return [
    message(
      6 * MINUTE,
      'mail_reply',
      '客户回复了你的邮件',
      'Casa Brillante S.L.：Marisol Vega 想了解灯具的价格和交期，还想要几张照片和规格。',
      { notified: false, payload: about('Casa Brillante S.L.') },
    ),
    message(35 * MINUTE, 'step_approval', '有一封开发信等待你确认', '第 1 封开发信已写好，确认后发送。', {
      approval_state: 'pending',
      payload: {
        ...about('Nordwind Leuchten GmbH'),
        bullets: [
          { title: '收件人', content: 'Svenja Harms，Managing Director' },
          { title: '邮件主题', content: 'Quick question about LED luminaires' },
          { title: '计划发送', content: '确认后的下一个工作时段' },
        ],
      },
    }),
    message(2 * HOUR, 'pool_fill', '跟进池新增 3 家客户', '助手按你的目标画像补充了新的潜在客户。', {
      payload: {
        overview: [figure('新增客户', 3, '家'), figure('有联系人', 3, '家'), figure('高匹配度', 2, '家')],
      },
    }),
    message(
      5 * HOUR,
      'handoff',
      '有客户需要你亲自跟进',
      'Rioverde Comercial S.L.：对方要求本周电话沟通样品细节，助手已暂停自动跟进。',
      { payload: about('Rioverde Comercial S.L.') },
    ),
    message(
      20 * HOUR,
      'plan_confirmation',
      '新的开发计划等待确认',
      '助手为 18 家德国与北欧客户拟好了开发计划。',
      {
        approval_state: 'pending',
        payload: {
          overview: [figure('目标客户', 18, '家'), figure('邮件', 54, '封'), figure('预计用时', 10, '天')],
        },
      },
    ),
    message(
      1 * DAY,
      'account_unavailable',
      '发件邮箱需要重新授权',
      'sales@lance.example 登录失败，3 个跟进任务已暂停。重新授权后会从原来的步骤继续。',
      { agent_id: null, agent_avatar_url: null, deep_link: null },
    ),
    message(
      2 * DAY,
      'plan_failure',
      '一个客户的开发计划未能生成',
      'Oriel Trading FZE：没有找到可用的联系人邮箱。你可以补充联系人，或把它移出跟进池。',
      { payload: about('Oriel Trading FZE') },
    ),
    message(2 * DAY, 'invite_accepted', '客户接受了你的邀请', 'Ingrid Solberg 现在可以收到你的消息了。', {
      is_read: true,
      agent_id: 22,
      agent_avatar_url: 'outreach_avatar_07',
      deep_link: '/outreach/detail?agentId=22&tab=prospect_pool',
      payload: about('Bluefjord AS'),
    }),
    message(4 * DAY, 'step_approval', '开发信已发送', '你确认的邮件已于当天发出。', {
      is_read: true,
      approval_state: 'approved',
      payload: about('Lumena Hurt Sp. z o.o.'),
    }),
    message(6 * DAY, 'general', '小鱼干已到账', '感谢你的反馈，赠送的 100 小鱼干已到账，长期有效。', {
      ...general,
      is_read: true,
    }),
    message(
      9 * DAY,
      'general',
      '服务升级完成',
      '背景调查报告现在支持导出为 PDF。\n客户列表可以按国家和行业组合筛选，筛选条件会为你保留。',
      { ...general, is_read: true },
    ),
  ];
});

/** Every user sees the notice until it is read; only `newcomer` has not read it. */
export const systemNotices = defineData('system-notices', (): SystemNotice[] => [
  {
    id: 31,
    title: '数字员工上线了',
    content: '让助手替你跟进客户：写开发信、等待回复、提醒你接手。\n现在创建第一个助手。',
    image_url: null,
    button_text: '去看看',
    button_url: '/#/outreach',
    button_action: 'url',
    status: 1,
    read_by: Object.values(ACCOUNTS)
      .map(({ user_id }) => user_id)
      .filter((id) => id !== ACCOUNTS.newcomer.user_id),
  },
]);

export const pointsNotices = defineData('points-notices', ({ ago }): PointsNotice[] => [
  { id: 41, user_id: ACCOUNTS.newcomer.user_id, type: 'free', created_at: ago(MINUTE) },
]);

export const favorites = defineData('favorite-groups', ({ ago }): FavoriteGroup[] => [
  {
    id: 51,
    user_id: complete,
    name: '德国 LED 灯具进口商',
    meta: { chat_id: 101, type: 'chat', message_ids: [] },
    created_at: ago(DAY),
  },
  {
    id: 52,
    user_id: complete,
    name: 'Nordwind Leuchten 背景调查',
    meta: { chat_id: 102, type: 'chat', message_ids: [] },
    created_at: ago(3 * DAY),
  },
]);

export const feedbacks = defineData('feedbacks', (): Feedback[] => []);

/** Feedback prompts that a user has dismissed, as "user scene". */
export const dismissedScenes = defineData('dismissed-feedback', (): string[] => []);

export const preferences = defineData('push-preferences', (): Record<string, boolean> => ({}));

export const versions = defineData('app-versions', ({ ago }) => [
  {
    id: 3,
    version: '1.5.131',
    created_at: ago(2 * DAY).slice(0, 10),
    changelog:
      '## 新功能\n- 背景调查报告支持导出为 PDF\n- 客户列表可按国家筛选\n\n## 修复\n- 长对话滚动更顺畅',
  },
  {
    id: 2,
    version: '1.5.128',
    created_at: ago(16 * DAY).slice(0, 10),
    changelog: '- 消息中心支持全部标为已读\n- 修复若干问题',
  },
  { id: 1, version: '1.5.120', created_at: ago(45 * DAY).slice(0, 10), changelog: '- 全新的对话侧边栏' },
]);
