import { expect, test } from 'vitest';
import { tourReducer, IDLE, type Effect, type TourEvent, type TourState } from './flow';

function play(events: readonly TourEvent[], from: TourState = IDLE) {
  const stages: TourState['stage'][] = [];
  const effects: Effect[] = [];
  let state = from;
  for (const event of events) {
    const transition = tourReducer(state, event);
    if (transition.state.stage !== state.stage) stages.push(transition.state.stage);
    effects.push(...transition.effects);
    state = transition.state;
  }
  return { state, stages, effects };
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

test('leads from the empty box to a question about a company, and is marked as seen when it starts', () => {
  const { stages, effects } = play(WHOLE);
  expect(stages).toEqual([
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

test('continues when the answer has ended and its list is visible, in any order; ignores lists of other chats', () => {
  const watching = play([start, forth, forth, forth, sent]).state;
  expect(play([answered, { type: 'listSeen', chat: '8' }], watching).state.stage).toBe('watching');
  expect(play([answered, listSeen], watching).state.stage).toBe('list');
  expect(play([{ type: 'resume', chat: '7' }, listSeen]).state.stage).toBe('list');
});

test('ends at every stage when the chat changes, the user skips it, or a required element is missing', () => {
  for (const length of WHOLE.keys()) {
    const { state } = play(WHOLE.slice(0, length + 1));
    if (!state.stage) continue;
    expect(tourReducer(state, { type: 'chatOpened', chat: state.chat }).state, state.stage).toBe(state);
    for (const [event, effects] of [
      [{ type: 'chatOpened', chat: '8' }, ['end']],
      [skip, ['markSeen', 'end']],
      [{ type: 'lost' }, ['end']],
    ] as const)
      expect(tourReducer(state, event), `${state.stage} ${event.type}`).toEqual({ state: IDLE, effects });
  }
});

test('ignores outdated events', () => {
  for (const event of [shown, forth, sent, listSeen, answered, written, skip])
    expect(tourReducer(IDLE, event)).toEqual({ state: IDLE, effects: [] });
  const typing = play([start, forth, forth, forth]).state;
  for (const event of [forth, shown, written, listSeen])
    expect(tourReducer(typing, event)).toEqual({ state: typing, effects: [] });
});
