import {
  flag,
  listOf,
  number,
  record,
  recordWithoutNulls,
  text,
  withDefaults,
} from '@/core/http/read-record';
import { numberOrZero } from '@/platform/read-value';
import type {
  OutreachDailyDigest,
  OutreachDayMetrics,
  OutreachPlanSection,
  OutreachTodayPlanData,
} from '../model/daily-digest';

const messageCounts = recordWithoutNulls<OutreachDayMetrics['email']>({
  sent: numberOrZero,
  read: numberOrZero,
  replied: numberOrZero,
});
const metrics = recordWithoutNulls<OutreachDayMetrics>({
  work_date: text,
  prospects_touched: number,
  purchase_intent: number,
  email: messageCounts,
  invite: recordWithoutNulls<OutreachDayMetrics['invite']>({ sent: numberOrZero, accepted: numberOrZero }),
  linkedin_message: messageCounts,
  likes: number,
  comments: number,
});
const sections = listOf(
  withDefaults(
    recordWithoutNulls<OutreachPlanSection>(
      {
        key: text,
        title: text,
        count: number,
        unread: flag,
        content_hash: text,
        summary: text,
        company_names: listOf(text),
      },
      { required: ['key'] },
    ),
    { title: '', count: 0 },
  ),
);

/** An assistant's results of yesterday and plans for today. */
export const readDigest = recordWithoutNulls<OutreachDailyDigest>({
  agent_id: number,
  work_date: text,
  yesterday_metrics: metrics,
  today_plan: recordWithoutNulls<OutreachDailyDigest['today_plan']>({ work_date: text, sections }),
});
export const readTodayPlan = recordWithoutNulls<OutreachTodayPlanData>({
  work_date: text,
  totals: metrics,
  sections,
  agents: listOf(
    record<NonNullable<OutreachTodayPlanData['agents']>[number]>(
      { agent_id: number, latest: readDigest },
      { required: ['agent_id'] },
    ),
  ),
});
