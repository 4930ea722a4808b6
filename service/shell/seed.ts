import { ACCOUNTS } from '../account/seed';
import { DAY, MINUTE, readDuration } from '../core/clock';
import { defineData, type World } from '../core/world';
import messages from './inbox.json?raw';
import type { FavoriteGroup, Feedback, InboxMessage, PointsNotice, SystemNotice } from './records';

const complete = ACCOUNTS.complete.user_id;

const NEW_MESSAGE = {
  category: 'outreach',
  approval_state: null,
  is_read: false,
  notified: false,
  agent_id: null,
  agent_avatar_url: null,
  deep_link: null,
  payload: {},
} as const;

type NewMessage = Pick<InboxMessage, 'user_id' | 'event_key' | 'title' | 'body'> & Partial<InboxMessage>;

export const inbox = defineData('inbox', ({ ago }): InboxMessage[] =>
  (JSON.parse(messages) as (Omit<NewMessage, 'user_id'> & { age: string })[]).map(
    ({ age, ...message }, index) => ({
      ...NEW_MESSAGE,
      id: 901 + index,
      user_id: complete,
      created_at: ago(readDuration(age)),
      notified: true,
      ...message,
    }),
  ),
);

/** Adds a message to the user's message centre. */
export function sendMessage(world: World, more: NewMessage): InboxMessage {
  const message = { ...NEW_MESSAGE, id: world.nextId('inbox'), created_at: world.time(), ...more };
  world.get(inbox).unshift(message);
  return message;
}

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
