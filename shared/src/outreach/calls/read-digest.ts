import { flag, listOf, number, record, text, withoutNulls, type Reader } from '@/core/http/read-record';
import type {
  OutreachDailyDigest,
  OutreachDayMetrics,
  OutreachPlanSection,
  OutreachTodayPlanData,
} from '../model/daily-digest';

const count: Reader<number> = (value) => number(value) ?? 0;
const replies = withoutNulls(
  record<OutreachDayMetrics['email']>({ sent: count, read: count, replied: count }),
);
const metrics = withoutNulls(
  record<OutreachDayMetrics>({
    work_date: text,
    prospects_touched: number,
    purchase_intent: number,
    email: replies,
    invite: withoutNulls(record<OutreachDayMetrics['invite']>({ sent: count, accepted: count })),
    linkedin_message: replies,
    likes: number,
    comments: number,
  }),
);
const sections = listOf(
  withoutNulls(
    record<OutreachPlanSection>(
      {
        key: text,
        title: text,
        count,
        unread: flag,
        content_hash: text,
        summary: text,
        company_names: listOf(text),
      },
      'key',
    ),
  ),
);

/** What an assistant did yesterday and plans for today. */
export const readDigest = withoutNulls(
  record<OutreachDailyDigest>({
    agent_id: number,
    work_date: text,
    yesterday_metrics: metrics,
    today_plan: withoutNulls(record<OutreachDailyDigest['today_plan']>({ work_date: text, sections })),
  }),
);
export const readTodayPlan = withoutNulls(
  record<OutreachTodayPlanData>({
    work_date: text,
    totals: metrics,
    sections,
    agents: listOf(
      record<NonNullable<OutreachTodayPlanData['agents']>[number]>(
        { agent_id: number, latest: readDigest },
        'agent_id',
      ),
    ),
  }),
);
