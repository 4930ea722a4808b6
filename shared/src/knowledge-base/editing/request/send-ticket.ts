import type { EditDraft } from './draft';

/**
 * A request that has left the text field and is not finished yet. Stored on the device for all windows, so that it is carried
 * out, or returns to a text field, whatever is closed meanwhile.
 */
export interface SendTicket {
  /** With the same id the service carries a request out only once. */
  id: string;
  /** What the user typed. */
  draft: EditDraft;
  /** The text as sent, including the quotes. */
  text: string;
  sessionId: string | null;
  /** The log position when it was sent; its turn comes later. */
  after: number;
  time: number;
  /** The knowledge base's newest revision before its turn; changes saved for it come later. Missing if unknown. */
  revision?: number | null;
  /**
   * "sending": no answer yet; "accepted": its turn should start soon; "started": it is being carried out; "interrupted": its
   * turn has ended unfinished, or soon will because the user has asked for a new conversation; "stale": its changes can only
   * be saved in a new conversation, which windows opened later do not know.
   */
  state: 'sending' | 'accepted' | 'started' | 'interrupted' | 'stale';
}

/** Whether the conversation does not show the request yet. */
export const isOnItsWay = ({ state }: SendTicket): boolean => state === 'sending' || state === 'accepted';
