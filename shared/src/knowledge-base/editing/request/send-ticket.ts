import type { EditDraft } from './draft';

/**
 * A request that has left the text field and is not finished yet. Stored on the device for all windows, so that its text is
 * not lost if it cannot be carried out.
 */
export interface SendTicket {
  /** With the same id the service carries a request out only once. */
  id: string;
  /** What the user typed. */
  draft: EditDraft;
  /** The text as sent, including the quotes. */
  text: string;
  /** The conversation to which it was sent. */
  sessionId: string | null;
  /** It can only appear in the log after this position. */
  after: number;
  /** When it was sent or accepted. */
  time: number;
  /** The newest revision of the knowledge base before its turn: only later ones can contain its changes. Missing or null if unknown. */
  revision?: number | null;
  state: TicketState;
}

type TicketState =
  /** The service has not answered yet. */
  | 'sending'
  /** Its turn should start soon. */
  | 'accepted'
  /** The conversation shows it, and the assistant is working on it. */
  | 'started'
  /** Its turn has ended without saving, for example because of a stop, or the user has just asked for a new conversation. */
  | 'interrupted'
  /** The service can save its changes only in a new conversation. Stored here, because the log does not contain it. */
  | 'stale';

/** How a ticket ends: its request was carried out or superseded by another one, or is back in the text field. */
type TicketEnd = 'finished' | 'returned';

export type TicketEvent =
  /** The service has answered. */
  | 'accept'
  | 'refuse'
  /** The conversation shows it, and its turn is running. */
  | 'run'
  /** The conversation shows it last, and its turn has ended without saving. */
  | 'interrupt'
  /** The conversation shows it, and its turn has ended normally or another request has followed. */
  | 'finish'
  /** The conversation shows that its changes can only be saved in a new one. */
  | 'needNewChat'
  /** The conversation does not show it, although it should by now. */
  | 'miss'
  /** The client sees another conversation replace its own. */
  | 'replace'
  /** Nothing shows that it was carried out, and its conversation has ended or is still empty. */
  | 'lose';

const SHOWN = { run: 'started', interrupt: 'interrupted', finish: 'finished', needNewChat: 'stale' } as const;

/**
 * The life of a request. An event that a state does not list leaves it unchanged.
 *
 * The service may still carry out a returned request, for example if only its answer was lost. The draft lists it in `returned`; when
 * the conversation shows it, it leaves the text field again and is "started".
 */
const NEXT: Record<TicketState, Partial<Record<TicketEvent, TicketState | TicketEnd>>> = {
  sending: { ...SHOWN, accept: 'accepted', refuse: 'returned', miss: 'returned', lose: 'returned' },
  accepted: { ...SHOWN, miss: 'returned', lose: 'returned' },
  // It was shown before, so it was carried out.
  started: { ...SHOWN, miss: 'finished', lose: 'returned' },
  // Its turn may still be ending ("run").
  interrupted: { ...SHOWN, run: 'interrupted', miss: 'returned', replace: 'returned', lose: 'returned' },
  stale: { replace: 'returned', lose: 'returned' },
};

export const nextState = (state: TicketState, event: TicketEvent): TicketState | TicketEnd =>
  NEXT[state][event] ?? state;

/** Whether the conversation does not show the request yet. */
export const isOnItsWay = ({ state }: SendTicket): boolean => state === 'sending' || state === 'accepted';
