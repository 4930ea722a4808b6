interface Replies {
  sent: number;
  read: number;
  replied: number;
}
export interface OutreachDayMetrics {
  work_date: string;
  prospects_touched: number;
  purchase_intent: number;
  email: Replies;
  invite: { sent: number; accepted: number };
  linkedin_message: Replies;
  likes: number;
  comments: number;
}

/** One matter of the day; "handoff" is the one that is shown largest. */
export interface OutreachPlanSection {
  key: string;
  title: string;
  count: number;
  unread?: boolean;
  /** Tells whether the user has seen it as it is now. */
  content_hash?: string;
  summary?: string;
  company_names?: string[];
}

/** What an assistant, or several together, did yesterday and has before it today. */
export interface OutreachDailyDigest {
  agent_id?: number;
  work_date: string;
  yesterday_metrics: OutreachDayMetrics;
  today_plan: { work_date: string; sections: OutreachPlanSection[] };
}

export interface OutreachTodayPlanData {
  work_date?: string;
  totals?: Partial<OutreachDayMetrics>;
  sections?: OutreachPlanSection[];
  agents?: { agent_id: number; latest?: OutreachDailyDigest | null }[];
}
