import { removeQueryParam } from '@/routing/change-address';
import { describe, expect, it } from 'vitest';
import type { CreditState } from '@/credit/store';
import type { ChatConversation, UserInfo } from '@/navigation/types';
import { startRouter } from '@/testing/start-router';
import { chatInitial, companyCountText } from './chats/chat-texts';
import { buildGroupedChatListRows } from './chats/chat-rows';
import { selectChats } from './chats/select-chats';
import { sectionOfRoute } from './entries/section-of-route';
import { pointsFigures } from './footer/points-figures';
import { shouldAutoCollapseMainSidebar } from './frame/sidebar-sizes';

it.each([
  [1400, 280, undefined, true],
  [1600, 280, undefined, false],
  [1400, 280, 400, false],
  [0, 280, undefined, false],
])('collapses the sidebar in a window of %i with a sidebar of %i and a panel of %s: %s', (...given) => {
  const [window, sidebar, panel, result] = given;
  expect(shouldAutoCollapseMainSidebar(window, sidebar, panel)).toBe(result);
});
it.each([
  ['/inbox', ''],
  ['/chat/42?x=1', 'chat'],
  ['/file', 'knowledgeBase'],
  ['/knowledge-base/wiki', 'knowledgeBase'],
  ['/knowledge-base/files/report/7', 'file'],
  ['/team/points', 'team'],
  ['/credit-detail', undefined],
])('assigns %s to the area "%s"', (path, section) => {
  startRouter(path);
  expect(sectionOfRoute(path)).toBe(section);
});

const ids = (chats: ChatConversation[] | undefined) => buildGroupedChatListRows(chats).map(({ id }) => id);

describe('the chat list', () => {
  const chats: ChatConversation[] = [
    { id: 1, name: '旧的', last_message_created_at: '2026-01-01T00:00:00Z', user_id: 'me' },
    { id: 12, name: 'Nordwind', last_message_created_at: '2026-03-01T00:00:00Z', user_id: 'other' },
    { id: 3, name: '置顶', is_pinned: true, created_at: '2025-01-01T00:00:00Z', user_id: 'me' },
    { id: 4, name: '触达助手', agent_type: 'linkedin_outreach', agent_id: 9, user_id: 'me' },
    { id: 5, latest_message: '报价 12 美元', user_id: 'me' },
    { id: -1, name: '新对话' },
  ];
  const all = { search: '', memberId: null, showsNewChat: true };
  it.each([
    ['all chats in order', all, [-1, 3, 12, 1, 5]],
    ['matches in ids and last messages', { ...all, search: '12' }, [12, 5]],
    ['names regardless of case and trailing spaces', { ...all, search: 'nordW ' }, [12]],
    ['matches regardless of spaces between characters and digits', { ...all, search: '12美元' }, [5]],
    ['one member, and the new chat', { ...all, memberId: 'other' }, [-1, 12]],
    ['no unsaved chat beside the button for new ones', { ...all, showsNewChat: false }, [3, 12, 1, 5]],
  ])('shows %s', (_, filter, expected) =>
    expect(selectChats(chats, filter).map(({ id }) => id)).toEqual(expected),
  );

  it('shows headers only above chats', () => {
    expect(ids(chats.slice(0, 3))).toEqual(['section-pinned', 3, 'section-recent', 1, 12]);
    expect(ids(chats.slice(0, 1))).toEqual(['section-recent', 1]);
    expect(ids(undefined)).toEqual([]);
  });

  it.each([
    ['关于 bosch 的背调', 'B'],
    ['bosch', 'B'],
    ['新对话', '新'],
    [undefined, ''],
  ])('shows for %s the letter "%s"', (name, letter) => expect(chatInitial(name)).toBe(letter));
  it('shows company counts up to 98', () =>
    expect([98, 99, 150].map(companyCountText)).toEqual(['98', '99+', '99+']));
});

describe('the points button', () => {
  const quota = {
    free_remaining: 2.7,
    free_total: 3,
    is_enterprise: false,
  } as CreditState['backgroundCheckQuota'];
  const account = {
    creditLoaded: true,
    creditFailed: false,
    backgroundCheckQuotaFailed: false,
    account: { member_type: 5, member_expired: false },
    credit: 50,
    quotaEnabled: true,
    remainingQuota: 1234,
    backgroundCheckQuota: quota,
  };
  const member = { org_id: 1, org_role: 'member', org_status: 'active' } as UserInfo;
  it.each([
    ['own points', account, null, { tier: '标准', points: '50', freeChecks: 2 }],
    ["a member's quota", account, member, { points: '1,234' }],
    ["an administrator's quota", account, { ...member, org_role: 'admin' }, { points: '1,234' }],
    ['own points without a quota', { ...account, quotaEnabled: false }, member, { points: '50' }],
    [
      'no figure for an unlimited membership',
      { ...account, account: { member_type: 3, member_expired: false } },
      null,
      { points: '不限量', isUnlimited: true },
    ],
    [
      'the quota of an organisation despite an unlimited membership',
      { ...account, account: { member_type: 3, member_expired: false } },
      member,
      { points: '1,234', isUnlimited: false },
    ],
    [
      'points after an unlimited membership has expired',
      { ...account, account: { member_type: 3, member_expired: true } },
      null,
      { tier: '非会员', points: '50', isUnlimited: false },
    ],
    [
      'no checks for an enterprise',
      { ...account, backgroundCheckQuota: { ...quota!, is_enterprise: true } },
      null,
      { freeChecks: null },
    ],
    [
      'dashes until the account is loaded',
      { ...account, creditLoaded: false },
      null,
      { tier: '', points: '--', failure: null },
    ],
    [
      'that the points could not be read',
      { ...account, creditLoaded: false, creditFailed: true },
      null,
      { points: '--', failure: '积分未读到，重试' },
    ],
    [
      'that the free checks could not be read',
      { ...account, backgroundCheckQuota: null, backgroundCheckQuotaFailed: true },
      null,
      { points: '50', failure: '免费背调未读到，重试' },
    ],
  ])('shows %s', (_, state, user, shown) => expect(pointsFigures(state, user)).toMatchObject(shown));
});

it.each([
  ['https://a.b/?modal=credit&x=1#/chat?modal=credit', 'https://a.b/?x=1#/chat'],
  ['https://a.b/#/chat?modal=credit&sId=7', 'https://a.b/#/chat?sId=7'],
  ['https://a.b/?modal=invitation#/chat', 'https://a.b/?modal=invitation#/chat'],
])('removes the closed membership centre from %s: %s', (address, rest) =>
  expect(removeQueryParam(address, 'modal', 'credit')).toBe(rest),
);
