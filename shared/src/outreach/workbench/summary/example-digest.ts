import type { OutreachDailyDigest, OutreachDayMetrics, OutreachPlanSection } from '../../model/daily-digest';

const section = (key: string, title: string, count: number, summary: string, names: string[] = []) =>
  ({
    key,
    title,
    count,
    summary,
    company_names: names,
    unread: true,
    content_hash: `${key}-1`,
  }) satisfies OutreachPlanSection;

const LONG_SUMMARY =
  'Nordwind Leuchten 询问了 LED 面板的样品价格，希望本周内收到报价；Lumen & Co 想了解最小起订量与交期，采购经理 Marta 已经留下电话。建议今天由你亲自回复，附上价目表和 CE 认证，并约定一次十五分钟的通话。对方常在上午九点到十一点之间查看邮件，回复越早，越可能进入他们下个季度的选品清单。';
export const EXAMPLE_SECTIONS = {
  handoff: section('handoff', '建议人工接管', 2, LONG_SUMMARY),
  newInPool: section(
    'new_in_pool',
    '新加入触达池',
    5,
    '其中 Acme Lighting 与 Hansa Licht 匹配度最高，首封开发信等待你审批。',
    ['Acme Lighting', 'Hansa Licht'],
  ),
  continued: section(
    'continue_outreach',
    '计划继续触达',
    12,
    '今天预计发出 9 封跟进信，最早一封 09:30 发出。',
  ),
  returnToSea: section('return_to_sea', '建议退回公海', 1, 'Brightway Trading 连续 5 封未读，域名已停用。', [
    'Brightway Trading',
  ]),
};
const DONE: OutreachDayMetrics = {
  work_date: '2025-03-07',
  prospects_touched: 18,
  purchase_intent: 3,
  email: { sent: 42, read: 17, replied: 3 },
  invite: { sent: 0, accepted: 0 },
  linkedin_message: { sent: 0, read: 0, replied: 0 },
  likes: 0,
  comments: 0,
};
export const NOTHING_DONE: OutreachDayMetrics = {
  ...DONE,
  prospects_touched: 0,
  purchase_intent: 0,
  email: { sent: 0, read: 0, replied: 0 },
};
/** The summary of a Monday: the last working day was the Friday before. */
export const exampleDigest = (
  sections: readonly OutreachPlanSection[],
  metrics: OutreachDayMetrics = DONE,
): OutreachDailyDigest => ({
  work_date: '2025-03-10',
  yesterday_metrics: metrics,
  today_plan: { work_date: '2025-03-10', sections: [...sections] },
});
