import type { InboxMessage as ShownMessage } from '@/shell/inbox/api';
import type { LatestNotification } from '@/navigation/types';

export interface InboxMessage extends ShownMessage {
  id: number;
  user_id: string;
  /** Whether the desktop has shown it as a system notification. */
  notified: boolean;
  payload: {
    /** The planned mails that await approval. */
    step_ids?: number[];
    company_name?: string;
    company?: { name: string };
  };
}

export interface FavoriteGroup {
  id: number;
  user_id: string;
  name: string;
  meta: { chat_id: number; type: 'chat'; message_ids: string[] };
  created_at: string;
}

export interface SystemNotice extends Omit<LatestNotification, 'is_read'> {
  read_by: string[];
}

/** A notice about points that were granted. */
export interface PointsNotice {
  id: number;
  user_id: string;
  type: 'inviter' | 'invitee' | 'subscription' | 'free' | 'questionnaire';
  created_at: string;
}

/** Ratings of the product, an answer or a file, or a text from the feedback form ("entry"). */
export interface Feedback {
  id: number;
  user_id: string;
  /** The client's key of the request, if it has one. */
  token: string;
  kind: 'product' | 'entry' | 'message' | 'file';
  /** Where the client asked for the rating. */
  scene: string;
  /** Id of the rated message or file. */
  subject_id: string;
  body: Record<string, unknown>;
  created_at: string;
}
