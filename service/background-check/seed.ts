import { ACCOUNTS, type AccountName } from '../account/seed';
import { checkReport } from '../chat/work/company-facts';
import { chats } from '../chat/seed';
import { defineData, HOUR, MINUTE, readDuration } from '../core';
import { distinctName, inventCompany } from '../prospects/invent';
import { MARKETS, type Market } from '../prospects/markets';
import { LAMPS } from '../trade/trade';
import { putObject } from '../storage/seed';
import { newItem, newTask, type CheckedCompany, type CheckTask, type SheetUpload } from './records';
import { rowsOf } from './sheets';
import tasks from './tasks.json?raw';

const EARLY = new Date(0).toISOString();

/** Invents a company that is in no list of the user. */
export function inventSubject(number: number, nameNumber = 40 + number) {
  const market = MARKETS[number % MARKETS.length] as Market;
  const [goods] = LAMPS.goods;
  const name = distinctName(market, nameNumber);
  const company = inventCompany({ id: number, user_id: '', market, goods, number, name, time: EARLY });
  return { company, market, goods };
}

/**
 * The checks of each account. Those with the age "0m" are created at the first request: `password` has taken 18 of the 20 places in
 * the queue.
 */
type Row = [source: CheckTask['source'], age: string, statuses: string, more?: Partial<CheckTask>];
const TASKS = JSON.parse(tasks) as Partial<Record<AccountName, Row[]>>;
/** "failed" twice for "failed*2". */
const statusesIn = (text: string) =>
  text.split(' ').flatMap((run) => {
    const [status, count = 1] = run.split('*');
    return Array.from({ length: Number(count) }, () => status as CheckedCompany['status']);
  });

/** Number of the seeded company whose report is missing. */
const WITHOUT_REPORT = 5;

/** Earlier checks. Pending ones are created at the time of the first request, so that the queue is still full. */
export const checkTasks = defineData('check-tasks', ({ world, ago }): CheckTask[] => {
  let [id, number] = [0, 0];
  return Object.entries(TASKS).flatMap(([owner, rows]) =>
    rows.map(([source, since, statuses, more]): CheckTask => {
      const age = readDuration(since);
      id += 1;
      const { user_id } = ACCOUNTS[owner as AccountName];
      const time = age ? ago(age) : world.time();
      const chat = world.ownedBy(chats, user_id).find((one) => one.company_name);
      const items = statusesIn(statuses).map((status, seq): CheckedCompany => {
        number += 1;
        const subject = inventSubject(number);
        const { display_name, domain, email_addresses } = subject.company;
        const hasReport = status === 'succeeded' && number !== WITHOUT_REPORT;
        const report_key = hasReport ? `reports/${user_id}/task-${id}-${seq}/check--new.md` : null;
        if (report_key) putObject(world, `files/${report_key}`, checkReport(subject, time), 'text/markdown');
        return {
          ...newItem(time, seq, display_name, domain, email_addresses[0]),
          status,
          started_at: status === 'succeeded' || status === 'failed' ? time : null,
          report_key,
        };
      });
      return {
        ...newTask(id, user_id, source, time),
        chat_id: age && id % 3 ? (chat?.id ?? null) : null,
        items,
        ...more,
      };
    }),
  );
});

const table = (count: number, from: number) => [
  ['公司名称', '官网', '邮箱', '国家', '联系人', '电话'],
  ...Array.from({ length: count }, (_, index) => {
    const { company, market } = inventSubject(from + index);
    const [person] = company.key_contact;
    return [
      company.display_name,
      company.domain,
      company.email_addresses[0] ?? '',
      market.name,
      person?.name ?? '',
      company.phone,
    ];
  }),
];

/** Files uploaded today: one untouched, one partly submitted. */
export const sheetUploads = defineData('check-uploads', ({ world }): SheetUpload[] =>
  [
    { file_name: '法兰克福展会客户.xlsx', age: 40 * MINUTE, cells: table(80, 200), submitted: [] },
    {
      file_name: '去年询盘名单.csv',
      age: 5 * HOUR,
      cells: table(24, 300),
      submitted: [2, 3, 4, 5, 6, 7, 8, 9, 10, 11],
    },
  ].map(({ age, cells, ...upload }, index) => ({
    id: `up-${index + 1}`,
    user_id: ACCOUNTS.complete.user_id,
    created_at: world.time(-age),
    rows: rowsOf(cells),
    ...upload,
  })),
);
