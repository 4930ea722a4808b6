interface MessageCounts {
  sent: number;
  read: number;
  replied: number;
}
export interface OutreachDayMetrics {
  /** Yesterday. The figures begin on the last workday (`digest-window.ts`). */
  work_date: string;
  prospects_touched: number;
  purchase_intent: number;
  email: MessageCounts;
  // LinkedIn's figures are not shown, as assistants cannot use it yet.
  invite: { sent: number; accepted: number };
  linkedin_message: MessageCounts;
  likes: number;
  comments: number;
}

/** One kind of task for today. */
export interface OutreachPlanSection {
  /** The advice that its companies have. "handoff": a customer has replied; shown first and largest. */
  key: string;
  title: string;
  count: number;
  unread?: boolean;
  /** Changes with the content; tells whether the user has seen this version. */
  content_hash?: string;
  summary?: string;
  company_names?: string[];
}

/** Yesterday's results and today's plan of one assistant, or of several combined. */
export interface OutreachDailyDigest {
  agent_id?: number;
  /** The day of the plan. */
  work_date: string;
  yesterday_metrics: OutreachDayMetrics;
  today_plan: { work_date: string; sections: OutreachPlanSection[] };
}

/** The service's response for one or all assistants, from which the shown digest is built. */
export interface OutreachTodayPlanData {
  work_date?: string;
  totals?: Partial<OutreachDayMetrics>;
  sections?: OutreachPlanSection[];
  agents?: { agent_id: number; latest?: OutreachDailyDigest | null }[];
}
