export interface InboxMessage {
  id: number;
  user_id: string;
  category: 'general' | 'outreach' | 'background_check';
  /** What happened, such as "step_approval" or "background_check". */
  event_key: string;
  approval_state: 'approved' | 'pending' | null;
  is_read: boolean;
  /** Whether the desktop has shown it as a system notification. */
  notified: boolean;
  title: string;
  body: string;
  agent_id: number | null;
  agent_avatar_url: string | null;
  deep_link: string | null;
  created_at: string;
  payload: {
    /** The planned mails that await approval. */
    step_ids?: number[];
    company_name?: string;
    company?: { name: string };
    overview?: { key: string; label: string; value: string | number; unit?: string }[];
    bullets?: { title: string; content: string }[];
  };
}

export interface FavoriteGroup {
  id: number;
  user_id: string;
  name: string;
  meta: { chat_id: number; type: 'chat'; message_ids: string[] };
  created_at: string;
}

export interface SystemNotice {
  id: number;
  title: string;
  content: string;
  image_url: string | null;
  button_text: string;
  button_url: string;
  button_action: 'url' | 'none';
  /** 1 if it is active. */
  status: 0 | 1;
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
