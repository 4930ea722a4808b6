import { parseMessageAction } from '@/conversation/results/actions';
import type { ChatMessage } from '@/conversation/types';

const PUBLIC_ADDRESS = '/storage/v1/object/public/';

/** The storage key in a key or in a public storage address. */
export function normalizeReportFileKey(value: string | null | undefined): string {
  if (!value) return '';
  return value.includes(PUBLIC_ADDRESS) ? (value.split(PUBLIC_ADDRESS)[1] ?? '') : value;
}

/** Where the report of an answer is stored; empty while it is being written. */
export function getMessageReportStorageKey(
  message: Pick<ChatMessage, 'report_key' | 'actions'> | null | undefined,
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
