import { expect, test } from 'vitest';
import type { ComposerIntent } from '@/conversation/chat-context';
import type { ChatMessage, ChatMessageType } from '@/conversation/types';
import { chooseChat, getComposerExtras, avoidForeignChats, insertPrompt } from './intents';
import { findPartnerMessage } from './partner';
import { resolveStepRevisePreset, REVISE_PLAN } from '@/outreach/workbench/model/step-facts';
import { buildShareLink } from '@/team/sharing/share-link';
import { nameShare } from './name-share';

const message = (id: number, type: ChatMessageType, text = ''): ChatMessage => ({ id, type, message: text });

test('handles a request in its chat, or completely in a new one', () => {
  const chats = [{ id: -1 }, { id: 12 }];
  const known: ComposerIntent = { targetConversationId: '12', autoSend: true, presetChatInput: '找买家' };
  expect(chooseChat(known, chats)).toEqual({ kind: 'select', chatId: 12 });
  expect(getComposerExtras(known, 12)).toMatchObject({ prompt: '找买家', expectedConversationId: 12 });
  const quotes = [{ type: 'company_basic', id: 3, display_name: 'Muster GmbH' }] as const;
  expect(getComposerExtras({ ...known, quotes: [...quotes] }, 12)).toMatchObject({
    promptQuotes: quotes,
  });

  const { targetConversationId: _, ...nowhere } = known;
  const missing = [13, 0, -1, '0', '-1', 'new', ''].map((id) => ({ ...known, targetConversationId: id }));
  for (const intent of [nowhere, ...missing])
    expect(chooseChat(intent, chats)).toEqual({ kind: 'new', isFallback: true });
  expect(chooseChat({ agentId: 7 }, chats)).toEqual({ kind: 'agent', agentId: 7, name: '新对话' });
  expect(chooseChat({ reuseCurrentConversation: true, forceNewChat: true }, chats)).toEqual({ kind: 'stay' });
  expect(getComposerExtras({ presetChatInput: '只放进输入框' }, 12)).toBeNull();

  // A chat that the service has just created is not listed yet; its question must not go to another chat.
  const reuse = { ...known, targetConversationId: '34', reuseCurrentConversation: true };
  expect(chooseChat(reuse, chats)).toEqual({ kind: 'select', chatId: 34 });
});

test("turns a request for a colleague's chat into a draft in a new chat", () => {
  const [own, others] = [
    { id: 12, user_id: 'me' },
    { id: 13, user_id: 'you' },
  ];
  const shell = {
    conversations: [own, others],
    selectedConversation: others,
  };
  const here = { reuseCurrentConversation: true, autoSend: true, presetChatInput: '再找一批' };
  const moved = { presetChatInput: '再找一批', forceNewChat: true, autoSend: false };
  expect(avoidForeignChats(here, shell, 'me')).toEqual(moved);
  expect(avoidForeignChats({ ...here, targetConversationId: 13 }, shell, 'me')).toEqual(moved);
  for (const intent of [
    { ...here, targetConversationId: 12 },
    { agentId: 7, autoSend: true },
  ])
    expect(avoidForeignChats(intent, shell, 'me')).toBe(intent);
  expect(avoidForeignChats(here, { ...shell, selectedConversation: own }, 'me')).toBe(here);
});

test.each([
  ['', '', '新'],
  ['旧', '旧', '新'],
  ['我的话', '', '新\n我的话'],
  ['旧\n我的话', '旧', '新\n我的话'],
  ['旧事重提', '旧', '新\n旧事重提'],
  ['旧\n新的话', '旧', '新的话'],
  ['新\n我的话', '新', '新\n我的话'],
  ['新的问题', '新的问题', '新'],
])('inserts a prompt before %j, with the previous prompt %j: %j', (typed, previous, text) =>
  expect(insertPrompt('新', typed, previous)).toBe(text),
);

const [first, second, third] = [1, 2, 3].map((sequence_no) =>
  resolveStepRevisePreset({ contact_name: 'Anna', sequence_no }, '报价'),
) as [string, string, string];
const quoted = resolveStepRevisePreset({ contact_name: 'Anna', sequence_no: 1 }, '「LED照明」のご提案');
// The previous prompt is unknown after a restart.
test.each([
  ['completed', `${first}短一点`, first, `${first}短一点\n${second}`],
  ['completed, after a restart', `${first}短一点`, '', `${first}短一点\n${second}`],
  ['completed on the next line', `${first}\n短一点`, first, `${first}\n短一点\n${second}`],
  ['completed without the space', `${first.trimEnd()}短一点`, first, `${first.trimEnd()}短一点\n${second}`],
  [
    'completed, for the whole plan',
    `${REVISE_PLAN}推迟 3 天`,
    REVISE_PLAN,
    `${REVISE_PLAN}推迟 3 天\n${second}`,
  ],
  ['completed after a greeting', `你好，${first}短一点`, first, `你好，${first}短一点\n${second}`],
  ['completed without "帮我"', `${first.slice(2)}短一点`, first, `${first.slice(2)}短一点\n${second}`],
  [
    'completed without the colon',
    `${first.slice(0, -2)}改成「New lamps」`,
    '',
    `${first.slice(0, -2)}改成「New lamps」\n${second}`,
  ],
  [
    'changed',
    first.replace('」', '，短一点」'),
    first,
    `${first.replace('」', '，短一点」').trimEnd()}\n${second}`,
  ],
  [
    'changed, in its name',
    first.replace('报价', '新品'),
    first,
    `${first.replace('报价', '新品').trimEnd()}\n${second}`,
  ],
  ['completed, with quotes in its name', `${quoted}短一点`, '', `${quoted}短一点\n${second}`],
  ['not completed, with quotes in its name', quoted, '', second],
  [
    'edited again, with a new line',
    `${first}短一点\n加报价`,
    `${first}短一点`,
    `${first}短一点\n加报价\n${second}`,
  ],
  ['edited again, without a change', `${first}短一点`, `${first}短一点`, second],
  ['completed with a colon', `${first}加上「A」：`, first, `${first}加上「A」：\n${second}`],
  ['not completed', first, first, second],
  ['completed before it', '短一点', '', `${second}\n短一点`],
  ['for the same mail', `${second}\n短一点`, second, `${second}\n短一点`],
  ['for the same mail, with a colon', `${second}主题改成： `, second, `${second}主题改成： `],
  [
    'for the same mail, with "帮我"',
    `${second}短一点，帮我加上报价`,
    second,
    `${second}短一点，帮我加上报价`,
  ],
  ['not completed, after a restart', first, '', second],
  ['for another mail than the last', `${first}短一点\n${third}`, third, `${first}短一点\n${second}`],
  ['for the same mail before the last', `${second}短一点\n${third}`, '', `${second}短一点`],
])('the user can complete a request for a mail after one that is %s', (_, typed, previous, text) =>
  expect(insertPrompt(second, typed, previous)).toBe(text),
);

test('editing a question again that holds several requests keeps the edited text', () => {
  const question = `${first}短一点\n${second}加上报价`;
  expect(insertPrompt(question, `${question}和交期`, question)).toBe(`${question}和交期`);
});

test('pairs a question with its answer, but not two messages of the same kind', () => {
  const chat = [message(1, 'USER'), message(2, 'USER'), message(3, 'SYSTEM'), message(4, 'SYSTEM')];
  const partnerOf = (id: number, type: ChatMessageType) => findPartnerMessage(chat, id, type)?.id;
  expect(partnerOf(1, 'USER')).toBeUndefined();
  expect(partnerOf(2, 'USER')).toBe(3);
  expect(partnerOf(3, 'SYSTEM')).toBe(2);
  expect(partnerOf(4, 'SYSTEM')).toBeUndefined();
  expect(partnerOf(9, 'USER')).toBeUndefined();
});

test('names a share after the last selected message', () => {
  const long = '😀'.repeat(25);
  const chat = [message(1, 'USER', long), message(2, 'SYSTEM', '  '), message(3, 'USER', ' 查海关数据 ')];
  expect(nameShare([3, 1], chat, '对话')).toBe(`${'😀'.repeat(20)}...`);
  expect(nameShare([1, '3'], chat, '对话')).toBe('查海关数据');
  expect(nameShare([2], chat, '对话')).toBe('对话');
  expect(nameShare([9], chat, undefined)).toBe('');
});

test('builds a link to the web site and encodes the hash', () => {
  const link = new URL(buildShareLink('a+b/c=&d'));
  expect(link.origin).toBe('http://service.test');
  expect(link.searchParams.get('sharing_hash')).toBe('a+b/c=&d');
});
