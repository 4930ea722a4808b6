import type { TourStep } from '@/conversation/tour';
import type { ChatOnboardingPhase } from './runtime';

/**
 * A stage of the tour: an explained step, or an action in between. `typing`: types and sends the demo search;
 * `watching`: waits for the answer; `asking`: types a question about the quoted company.
 */
export type Stage = TourStep | 'typing' | 'watching' | 'asking';

export interface TourState {
  /** Null while no tour is running. */
  stage: Stage | null;
  /** Draft key of the chat in which the tour runs. */
  chat: string;
  isAnswered: boolean;
  hasList: boolean;
}
export const IDLE: TourState = { stage: null, chat: '', isAnswered: false, hasList: false };

export type TourEvent =
  /** Nothing else needs the user's attention. */
  | { type: 'start'; chat: string }
  /** The page was reloaded after the list had appeared. The answer counts as ended. */
  | { type: 'resume'; chat: string }
  /** The step's element is highlighted. */
  | { type: 'shown' }
  | { type: 'next' }
  | { type: 'back' }
  /** The demo search was sent in this chat. */
  | { type: 'sent'; chat: string }
  /** The question about the company has been typed. */
  | { type: 'written' }
  | { type: 'listSeen'; chat: string }
  | { type: 'answered'; chat: string }
  /** The user has opened this chat. */
  | { type: 'chatOpened'; chat: string }
  | { type: 'skip' }
  /** A required element, answer or user is missing. */
  | { type: 'lost' };

export type Effect = 'markSeen' | 'openList' | 'quoteCompany' | 'end';

const NEXT_STAGE: Partial<Record<Stage, Stage>> = {
  box: 'findCustomers',
  findCustomers: 'send',
  send: 'typing',
  list: 'quote',
  quote: 'asking',
};
export const PREVIOUS_STEP: Partial<Record<Stage, TourStep>> = {
  findCustomers: 'box',
  send: 'findCustomers',
  quote: 'list',
  askAboutQuote: 'quote',
};
const EFFECTS_ON_LEAVING: Partial<Record<Stage, Effect[]>> = { list: ['openList'], quote: ['quoteCompany'] };

/** The phase that is stored, so that the tour can continue after a reload. */
export const phaseOf = ({ stage }: TourState): ChatOnboardingPhase => {
  if (stage === 'watching') return 'awaiting_step4';
  return stage === 'list' || stage === 'quote' || stage === 'asking' || stage === 'askAboutQuote'
    ? 'step4_5'
    : 'idle';
};

interface Transition {
  state: TourState;
  effects: Effect[];
}
const end = (...effects: Effect[]): Transition => ({ state: IDLE, effects: [...effects, 'end'] });

/** Reducer of the tour: returns the next state and the effects to run. Outdated events change nothing. */
export function tourReducer(state: TourState, event: TourEvent): Transition {
  const { stage, chat } = state;
  const stay: Transition = { state, effects: [] };
  const go = (changes: Partial<TourState>, effects: Effect[] = []): Transition => ({
    state: { ...state, ...changes },
    effects,
  });
  /** Waits for both the answer's end and its list, in any order. */
  const watch = (changes: Partial<TourState>): Transition => {
    const updated = { ...state, ...changes };
    return go({ ...changes, ...(updated.isAnswered && updated.hasList && { stage: 'list' }) });
  };

  if (stage === null) {
    if (event.type === 'start') return go({ stage: 'box', chat: event.chat });
    if (event.type === 'resume') return go({ stage: 'watching', chat: event.chat, isAnswered: true });
    return stay;
  }
  switch (event.type) {
    case 'shown':
      return stage === 'box' ? go({}, ['markSeen']) : stay;
    case 'next': {
      if (stage === 'askAboutQuote') return end('markSeen');
      const nextStage = NEXT_STAGE[stage];
      return nextStage ? go({ stage: nextStage }, EFFECTS_ON_LEAVING[stage]) : stay;
    }
    case 'back': {
      const nextStage = PREVIOUS_STEP[stage];
      return nextStage ? go({ stage: nextStage }) : stay;
    }
    case 'sent':
      return stage === 'typing' ? go({ stage: 'watching', chat: event.chat }) : stay;
    case 'written':
      return stage === 'asking' ? go({ stage: 'askAboutQuote' }) : stay;
    case 'listSeen':
      return stage === 'watching' && event.chat === chat ? watch({ hasList: true }) : stay;
    case 'answered':
      return stage === 'watching' && event.chat === chat ? watch({ isAnswered: true }) : stay;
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
