import type { ChatMessage, MessageId } from '@/conversation/types';
import { parseMessageAction } from '@/conversation/results/actions';

const REPORT_KEY_TAB_PREFIX = 'report-key-';
const MESSAGE_REPORT_TAB_PREFIX = 'message-report-';
const PUBLIC_ADDRESS = '/storage/v1/object/public/';

export const prospectListTabKey = (cardId: number): string => `chat-card-${cardId}`;
export const companyDetailTabKey = (companyId: number): string => `company-${companyId}`;
export const analysisTabKey = (companyId: number, chatId: string): string =>
  `company-${companyId}-chat-${chatId}`;
export const companyReportTabKey = (companyId: number, fileId: string): string =>
  `company-${companyId}-report-${fileId}`;
export const customsTabKey = (messageId: MessageId): string => `tendata-${messageId}`;
export const messageReportTabKey = (messageId: MessageId): string =>
  `${MESSAGE_REPORT_TAB_PREFIX}${messageId}`;

/** The storage key in a key or in a public storage address. */
export function normalizeReportFileKey(value: string | null | undefined): string {
  if (!value) return '';
  return value.includes(PUBLIC_ADDRESS) ? (value.split(PUBLIC_ADDRESS)[1] ?? '') : value;
}

/** Names the tab of a stored report. The storage key cannot be told from it again: the tab carries it itself. */
export function buildReportTabKey(reportKey: string | null | undefined, fallback: string): string {
  const key = normalizeReportFileKey(reportKey);
  return key ? REPORT_KEY_TAB_PREFIX + key.replaceAll('/', '--') : fallback;
}

/** For panels stored before tabs carried their report; a key that holds "--" itself comes back wrong. */
export const guessReportKeyFromTabKey = (tabKey: string): string =>
  tabKey.startsWith(REPORT_KEY_TAB_PREFIX)
    ? tabKey.slice(REPORT_KEY_TAB_PREFIX.length).replaceAll('--', '/')
    : '';

/** Where the report of an answer is stored; empty while it is being written. */
export function getMessageReportStorageKey(
  message: Pick<ChatMessage, 'report_key' | 'actions'> | undefined,
  explicit?: string | null,
): string {
  const known = explicit?.trim() || message?.report_key;
  if (known) return known;
  for (const text of message?.actions ?? []) {
    // Customs actions may be very long, and are no reports.
    if (!text.includes('"report"')) continue;
    const action = parseMessageAction(text);
    if (action?.type === 'report' && action.key) return action.key;
  }
  return '';
}
