import { defineData, HOUR, readDuration } from '../core';
import { newChat, type ChatRecord } from './records';
import text from './chats.txt?raw';

/** Owns the example chats of the landing page, whose messages are in `history/conversations.txt`; has no sign-in. */
export const SHOWCASE = 'u-showcase';

/**
 * Reads the chats of each user, newest first: age, name, preview text in the chat list, number of found companies and of reports,
 * the company in question, and further data. Other seeds and tests refer to chats by id. Ids are assigned in this order, so add
 * new owners at the end.
 */
export const chats = defineData('chats', ({ ago }): ChatRecord[] => {
  let id = 100;
  return text
    .split(/^=== /m)
    .slice(1)
    .flatMap((section) => {
      const [user_id = '', ...rows] = section.trim().split('\n');
      return rows.map((row) => {
        const [since = '', name = '', latest_message = '', companies, reports, company, more] =
          row.split('|');
        const age = readDuration(since);
        return {
          ...newChat((id += 1), user_id, name, ago(age)),
          created_at: ago(age + HOUR),
          latest_message,
          prospect_company_count: Number(companies || 0),
          report_count: Number(reports || 0),
          company_name: company || null,
          ...(JSON.parse(more ?? '{}') as Partial<ChatRecord>),
        };
      });
    });
});
