import { expect, test } from 'vitest';
import {
  extractChatCardActionFromMessage,
  extractTendataActionsFromMessage,
  parseCompanyBasicActions,
  parseMessageAction,
} from './actions';

test.each([
  ['an index as text', { type: 'report', index: '12' }, { type: 'report', index: 12 }],
  ['an empty index as 0', { type: 'report', index: null }, { type: 'report', index: 0 }],
  [
    'only valid sizes, and no blank name',
    { type: 'tendata', index: 0, record: [], record_size: [3, -1, 'x', '2'], company_name: ' ' },
    { type: 'tendata', index: 0, record: [], record_size: [3, 2] },
  ],
  ['nothing without an index', { type: 'report' }, null],
  ['no company with an invalid id', { type: 'company_basic', index: 0, company_basic: { id: 'x' } }, null],
  ['no customs records that are not a list', { type: 'tendata', index: 0, record: {} }, null],
  ['no unknown type', { type: 'other', index: 0 }, null],
  ['no list', [1], null],
])('reads %s', (_, stored, action) => expect(parseMessageAction(JSON.stringify(stored))).toEqual(action));

const card = (id?: number) =>
  JSON.stringify({ type: 'chat_card', index: 99999, card: { id, title: '名单' } });
const customs = (index: number) => JSON.stringify({ type: 'tendata', index, record: [] });

test('returns the first list of prospects that has an id, and customs records by index', () => {
  const message = { actions: ['{broken', card(), card(7), card(8), customs(40), customs(10)] };
  expect(extractChatCardActionFromMessage(message)?.card.id).toBe(7);
  expect(extractTendataActionsFromMessage(message).map(({ index }) => index)).toEqual([10, 40]);
});

test('returns each company once, with its first name, and none without a name', () => {
  const actions = [
    JSON.stringify({
      type: 'batch_companies',
      companies: [{ id: '7', display_name: ' 甲公司 ' }, { id: 0 }, null],
    }),
    JSON.stringify({ type: 'company_basic', company_basic: { id: 7, display_name: '别名', title: '标题' } }),
    JSON.stringify({ type: 'company_basic', company_basic: { id: 8, display_name: '', title: '标题' } }),
  ];
  expect(parseCompanyBasicActions(actions)).toEqual([{ id: 7, name: '甲公司' }]);
});
