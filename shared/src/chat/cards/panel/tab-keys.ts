import type { MessageId } from '@/conversation/types';
import { normalizeReportFileKey } from '@/reports/report-key';

const REPORT_KEY_TAB_PREFIX = 'report-key-';
const MESSAGE_REPORT_TAB_PREFIX = 'message-report-';

export const prospectListTabKey = (cardId: number): string => `chat-card-${cardId}`;
export const customsTabKey = (messageId: MessageId): string => `tendata-${messageId}`;
export const messageReportTabKey = (messageId: MessageId): string =>
  `${MESSAGE_REPORT_TAB_PREFIX}${messageId}`;

/** Returns the key of a report's tab, or `fallback` if the report has no `reportKey`. */
export function buildReportTabKey(reportKey: string | null | undefined, fallback: string): string {
  const key = normalizeReportFileKey(reportKey);
  return key ? REPORT_KEY_TAB_PREFIX + key.replaceAll('/', '--') : fallback;
}

/** Only for stored tabs from before they had a `reportKey`. Not exact: a "--" in the original key becomes "/". */
export const parseReportKeyFromReportTabKey = (tabKey: string): string =>
  tabKey.startsWith(REPORT_KEY_TAB_PREFIX)
    ? tabKey.slice(REPORT_KEY_TAB_PREFIX.length).replaceAll('--', '/')
    : '';
