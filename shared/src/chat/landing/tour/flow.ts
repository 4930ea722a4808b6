import type { TourStep } from '@/conversation/tour';
import type { ChatOnboardingPhase } from './runtime';

/**
 * Where the tour stands: at a step that is explained, or in between. `typing`: it writes the sample search and sends it;
 * `watching`: the search is answered; `asking`: it writes a question about the quoted company.
 */
export type Station = TourStep | 'typing' | 'watching' | 'asking';

export interface TourState {
  /** Null while no tour runs. */
  at: Station | null;
  /** The chat in which it takes place, by the key of its draft. */
  chat: string;
  isAnswered: boolean;
  hasList: boolean;
}
export const RESTING: TourState = { at: null, chat: '', isAnswered: false, hasList: false };

export type TourEvent =
  /** Nothing stands in its way. */
  | { type: 'start'; chat: string }
  /** The page was loaded anew over an answer that is complete. */
  | { type: 'resume'; chat: string }
  /** The step's place is lit and explained. */
  | { type: 'shown' }
  | { type: 'next' }
  | { type: 'back' }
  /** The sample search is on its way, in this chat. */
  | { type: 'sent'; chat: string }
  /** The question about the company is written. */
  | { type: 'written' }
  | { type: 'listSeen'; chat: string }
  | { type: 'answered'; chat: string }
  /** The user looks at this chat now. */
  | { type: 'chatOpened'; chat: string }
  | { type: 'skip' }
  /** There is nothing to go on with: no place to light, no answer, no user. */
  | { type: 'lost' };

export type Effect = 'markSeen' | 'openList' | 'quoteCompany' | 'end';

const AFTER: Partial<Record<Station, Station>> = {
  box: 'findCustomers',
  findCustomers: 'send',
  send: 'typing',
  list: 'quote',
  quote: 'asking',
};
export const BEFORE: Partial<Record<Station, TourStep>> = {
  findCustomers: 'box',
  send: 'findCustomers',
  quote: 'list',
  askAboutQuote: 'quote',
};
const ON_LEAVING: Partial<Record<Station, Effect[]>> = { list: ['openList'], quote: ['quoteCompany'] };

export const phaseOf = ({ at }: TourState): ChatOnboardingPhase => {
  if (at === 'watching') return 'awaiting_step4';
  return at === 'list' || at === 'quote' || at === 'asking' || at === 'askAboutQuote' ? 'step4_5' : 'idle';
};

interface Turn {
  state: TourState;
  effects: Effect[];
}
const end = (...effects: Effect[]): Turn => ({ state: RESTING, effects: [...effects, 'end'] });

/** The whole tour: what an event makes of it, and what is to be done then. An event that comes too late changes nothing. */
export function next(state: TourState, event: TourEvent): Turn {
  const { at, chat } = state;
  const stay: Turn = { state, effects: [] };
  const go = (more: Partial<TourState>, effects: Effect[] = []): Turn => ({
    state: { ...state, ...more },
    effects,
  });
  /** Both the answer's end and its list are waited for, in whatever order they come. */
  const watch = (more: Partial<TourState>): Turn => {
    const seen = { ...state, ...more };
    return go({ ...more, ...(seen.isAnswered && seen.hasList && { at: 'list' }) });
  };

  if (at === null) {
    if (event.type === 'start') return go({ at: 'box', chat: event.chat });
    if (event.type === 'resume') return go({ at: 'watching', chat: event.chat, isAnswered: true });
    return stay;
  }
  switch (event.type) {
    case 'shown':
      return at === 'box' ? go({}, ['markSeen']) : stay;
    case 'next': {
      if (at === 'askAboutQuote') return end('markSeen');
      const station = AFTER[at];
      return station ? go({ at: station }, ON_LEAVING[at]) : stay;
    }
    case 'back': {
      const station = BEFORE[at];
      return station ? go({ at: station }) : stay;
    }
    case 'sent':
      return at === 'typing' ? go({ at: 'watching', chat: event.chat }) : stay;
    case 'written':
      return at === 'asking' ? go({ at: 'askAboutQuote' }) : stay;
    case 'listSeen':
      return at === 'watching' && event.chat === chat ? watch({ hasList: true }) : stay;
    case 'answered':
      return at === 'watching' && event.chat === chat ? watch({ isAnswered: true }) : stay;
    case 'chatOpened':
      return event.chat === chat ? stay : end();
    case 'skip':
      return end('markSeen');
    case 'lost':
      return end();
    default:
      return stay;
  }
}
