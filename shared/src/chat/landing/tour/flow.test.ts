import { expect, test } from 'vitest';
import { next, RESTING, type Effect, type TourEvent, type TourState } from './flow';

function play(events: readonly TourEvent[], from: TourState = RESTING) {
  const stations: TourState['at'][] = [];
  const effects: Effect[] = [];
  let state = from;
  for (const event of events) {
    const turn = next(state, event);
    if (turn.state.at !== state.at) stations.push(turn.state.at);
    effects.push(...turn.effects);
    state = turn.state;
  }
  return { state, stations, effects };
}

const forth: TourEvent = { type: 'next' };
const start: TourEvent = { type: 'start', chat: 'new' };
const shown: TourEvent = { type: 'shown' };
const sent: TourEvent = { type: 'sent', chat: '7' };
const listSeen: TourEvent = { type: 'listSeen', chat: '7' };
const answered: TourEvent = { type: 'answered', chat: '7' };
const written: TourEvent = { type: 'written' };
const skip: TourEvent = { type: 'skip' };
const WHOLE = [
  start,
  shown,
  forth,
  shown,
  forth,
  forth,
  sent,
  listSeen,
  answered,
  forth,
  forth,
  written,
  forth,
];

test('the tour leads from the empty box to a question about a company, and is marked when it begins', () => {
  const { stations, effects } = play(WHOLE);
  expect(stations).toEqual([
    'box',
    'findCustomers',
    'send',
    'typing',
    'watching',
    'list',
    'quote',
    'asking',
    'askAboutQuote',
    null,
  ]);
  expect(effects).toEqual(['markSeen', 'openList', 'quoteCompany', 'markSeen', 'end']);
});

test('the answer may end before its list is drawn, and lists of other chats do not count', () => {
  const watching = play([start, forth, forth, forth, sent]).state;
  expect(play([answered, { type: 'listSeen', chat: '8' }], watching).state.at).toBe('watching');
  expect(play([answered, listSeen], watching).state.at).toBe('list');
  expect(play([{ type: 'resume', chat: '7' }, listSeen]).state.at).toBe('list');
});

test('wherever it stands, it ends with its chat, at a wish, or when there is nothing to go on with', () => {
  for (const length of WHOLE.keys()) {
    const { state } = play(WHOLE.slice(0, length + 1));
    if (!state.at) continue;
    expect(next(state, { type: 'chatOpened', chat: state.chat }).state, state.at).toBe(state);
    for (const [event, effects] of [
      [{ type: 'chatOpened', chat: '8' }, ['end']],
      [skip, ['markSeen', 'end']],
      [{ type: 'lost' }, ['end']],
    ] as const)
      expect(next(state, event), `${state.at} ${event.type}`).toEqual({ state: RESTING, effects });
  }
});

test('what comes too late changes nothing', () => {
  for (const event of [shown, forth, sent, listSeen, answered, written, skip])
    expect(next(RESTING, event)).toEqual({ state: RESTING, effects: [] });
  const typing = play([start, forth, forth, forth]).state;
  for (const event of [forth, shown, written, listSeen])
    expect(next(typing, event)).toEqual({ state: typing, effects: [] });
});
