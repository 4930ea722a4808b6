import { parseMessageAction } from '@/conversation/results/actions';
import type { ChatMessage } from '@/conversation/types';

const PUBLIC_ADDRESS = '/storage/v1/object/public/';

/** Returns the storage key from a key or from a public storage address. */
export function normalizeReportFileKey(value: string | null | undefined): string {
  if (!value) return '';
  return value.includes(PUBLIC_ADDRESS) ? (value.split(PUBLIC_ADDRESS)[1] ?? '') : value;
}

/** Returns the storage key of an answer's report; empty while the report is being written. */
export function getMessageReportStorageKey(
  message: Pick<ChatMessage, 'report_key' | 'actions'> | null | undefined,
  explicit?: string | null,
): string {
  const storedKey = explicit?.trim() || message?.report_key;
  if (storedKey) return storedKey;
  for (const text of message?.actions ?? []) {
    // Customs actions can be very long; this skips parsing them.
    if (!text.includes('"report"')) continue;
    const action = parseMessageAction(text);
    if (action?.type === 'report' && action.key) return action.key;
  }
  return '';
}
