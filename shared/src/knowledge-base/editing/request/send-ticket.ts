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
  /**
   * - "sending": the service has not answered yet.
   * - "accepted": its turn should start soon.
   * - "started": it is being carried out.
   * - "interrupted": its turn has ended without saving, or will because the user has asked for a new conversation.
   * - "stale": the service can save its changes only in a new conversation. Stored here, because the log does not contain it.
   */
  state: 'sending' | 'accepted' | 'started' | 'interrupted' | 'stale';
}

/** Whether the conversation does not show the request yet. */
export const isOnItsWay = ({ state }: SendTicket): boolean => state === 'sending' || state === 'accepted';
