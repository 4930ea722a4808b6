import type { EditDraft } from './draft';

/** A sent request whose turn has not started yet. Stored on the device, so that it is not lost with the page. */
interface SentRequest {
  /** The draft from which the request was built. */
  sent: EditDraft;
  /** The text as sent, including the quotes. */
  text: string;
  sessionId: string | null;
  /** The log position when it was sent; its turn comes later. */
  after: number;
}

/** The service has accepted the request. */
export interface AcceptedRequest extends SentRequest {
  /** When it was sent. */
  time: number;
}

/** The request may have reached the service. Its text stays in the draft until it appears in the conversation. */
export interface UnconfirmedRequest extends SentRequest {
  /**
   * Sent again with the same id, the request is carried out only once. Missing after the service has accepted it: it must
   * then be sent as a new one.
   */
  requestId?: string;
}
