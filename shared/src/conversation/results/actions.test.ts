import { expect, test } from 'vitest';
import {
  extractChatCardActionFromMessage,
  extractTendataActionsFromMessage,
  parseCompanyBasicActions,
  parseMessageAction,
} from './actions';

const read = (value: unknown) => parseMessageAction(JSON.stringify(value));

test.each([
  [
    { type: 'report', index: '12' },
    { type: 'report', index: 12 },
  ],
  [
    { type: 'report', index: null },
    { type: 'report', index: 0 },
  ],
  [{ type: 'report' }, null],
  [{ type: 'company_basic', index: 0, company_basic: { id: 'x' } }, null],
  [{ type: 'tendata', index: 0, record: {} }, null],
  [
    { type: 'tendata', index: 0, record: [], record_size: [3, -1, 'x', '2'], company_name: ' ' },
    { type: 'tendata', index: 0, record: [], record_size: [3, 2] },
  ],
  [{ type: 'other', index: 0 }, null],
  [[1], null],
])('%j reads as %j', (given, expected) => expect(read(given)).toEqual(expected));

const card = (id?: number) =>
  JSON.stringify({ type: 'chat_card', index: 99999, card: { id, title: '名单' } });
const customs = (index: number) => JSON.stringify({ type: 'tendata', index, record: [] });

test('skips invalid actions', () => {
  const message = { actions: ['{broken', card(), card(7), card(8), customs(40), customs(10)] };
  expect(extractChatCardActionFromMessage(message)?.card.id).toBe(7);
  expect(extractTendataActionsFromMessage(message).map(({ index }) => index)).toEqual([10, 40]);
});

test('returns each company once, with its first name', () => {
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
