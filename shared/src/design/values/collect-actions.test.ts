/*
 * Checks the path from the JSON texts in a message's `actions` to the cards and companies gathered
 * over a whole chat. The builders below produce such texts, so that a test varies little more than
 * ids and places. Parsing is tested first, then picking from a single message, then gathering
 * without duplicates.
 */
import { expect, it } from 'vitest';
import {
  collectChatCardActions,
  collectCompanyBasicActions,
  extractChatCardActionFromMessage,
  extractTendataActionsFromMessage,
} from './collect-actions';
import { parseMessageAction } from './message-actions';

/**
 * `JSON.stringify` leaves out undefined values, so `card(undefined)` is a card without an id.
 */
const card = (id: unknown, index = 0) =>
  JSON.stringify({ type: 'chat_card', index, card: { id, title: '德国买家' } });
const company = (id: unknown) =>
  JSON.stringify({
    type: 'company_basic',
    index: 1,
    company_basic: { id, display_name: ' Acme ', title: ' 分析 ' },
  });
/**
 * Of the sizes, -1 and "x" are dropped and "2" is read as a number, which leaves `[3, 2]`.
 */
const customs = (index: number) =>
  JSON.stringify({
    type: 'tendata',
    index,
    record: [{}],
    record_size: [3, -1, 'x', '2'],
    company_name: '  ',
  });

// `toEqual` ignores properties that are undefined, so a blank or null name may be absent or
// undefined in the result.
it.each([
  ['no JSON', null],
  ['[1]', null],
  ['{"type":"report"}', null],
  ['{"type":"report","index":null}', { type: 'report', index: 0 }],
  ['{"type":"report","index":"12","key":7,"name":null}', { type: 'report', index: 12, key: '7' }],
  ['{"type":"batch_companies","index":1}', null],
  ['{"type":"chat_card","index":1,"card":null}', null],
  ['{"type":"tendata","index":1,"record":{}}', null],
  [customs(1), { type: 'tendata', index: 1, record: [{}], record_size: [3, 2] }],
  [company('x'), null],
  [
    company('42'),
    {
      type: 'company_basic',
      index: 1,
      companyBasic: { id: 42, user_id: '', display_name: ' Acme ', title: '分析' },
    },
  ],
])('reads %s', (text, action) => expect(parseMessageAction(text)).toEqual(action));

// The cards with "abc" and without an id are passed over, 7 is taken and 8 is no longer looked at.
it('takes the first usable list of a message, and customs records in the order of their places', () => {
  const actions = ['broken', card('abc'), card(undefined), card(7), card(8), customs(40), customs(10)];
  expect(extractChatCardActionFromMessage({ actions })?.card.id).toBe(7);
  expect(extractTendataActionsFromMessage({ actions }).map(({ index }) => index)).toEqual([10, 40]);
  expect(extractChatCardActionFromMessage({})).toBeNull();
});

// Ids are compared as numbers, so the card "7" repeats 7. The position is counted after repeats
// within a message are removed, but before companies known from earlier messages are skipped:
// company 2 is at 1 in `m1`, and company 3 is at 1 in `m2`.
it('gathers every card and company of a chat once, from where it came first', () => {
  const messages = [
    { id: 'm1', chat_id: 5, actions: [card(7), company(1), company(1), company(2)] },
    { id: 'm2', chat_id: 5, actions: [card('7'), company(2), company(3)] },
    { id: 'm3', chat_id: 5 },
  ];
  expect(collectChatCardActions(messages)).toMatchObject([{ messageId: 'm1', chatId: 5, card: { id: 7 } }]);
  expect(
    collectCompanyBasicActions(messages).map(({ messageId, actionIdx, companyBasic }) => [
      messageId,
      actionIdx,
      companyBasic.id,
    ]),
  ).toEqual([
    ['m1', 0, 1],
    ['m1', 1, 2],
    ['m2', 1, 3],
  ]);
});
