import type { OutreachEmailRecord } from '../../model/email-record';
import { hasFailed } from './status';
import { formatEmailRecordTime, parseIsoTime } from './time';

const LATEST_ACTION_LABELS = {
  sent: '已发送',
  opened: '已打开',
  replied: '已回复',
  bounced: '退信',
  failed: '发送失败',
} as const;
type ActionKind = keyof typeof LATEST_ACTION_LABELS;

interface EmailRecordLatestAction {
  at: string | null;
  label: string;
  kind: string;
}

/** The latest action on a mail. Prefers the service's fields; derives missing ones from the record. */
export function resolveEmailRecordLatestAction(record: OutreachEmailRecord): EmailRecordLatestAction {
  const { sent_at, opened_count = 0, replies = [] } = record;
  // For equal times, the last one counts.
  const candidates: { kind: ActionKind; at: string | null | undefined }[] = [
    { kind: 'sent', at: sent_at },
    { kind: 'opened', at: opened_count > 0 ? record.last_opened_at : null },
    ...replies.map(({ received_at }) => ({ kind: 'replied' as const, at: received_at })),
    { kind: 'replied', at: record.replied_at },
    { kind: 'bounced', at: record.bounced_at },
    { kind: 'failed', at: hasFailed(record) ? sent_at : null },
  ];
  const { kind, at = null } = candidates
    .filter((action) => parseIsoTime(action.at) !== null)
    .toSorted((a, b) => (parseIsoTime(a.at) ?? 0) - (parseIsoTime(b.at) ?? 0))
    .at(-1) ?? { kind: 'sent', at: sent_at };
  return {
    at: record.latest_action_at ?? at,
    label: record.latest_action_label || LATEST_ACTION_LABELS[kind],
    kind: record.latest_action_kind || kind,
  };
}

export const formatEmailRecordLatestActionTime = (record: OutreachEmailRecord): string =>
  formatEmailRecordTime(resolveEmailRecordLatestAction(record).at);
export const formatEmailRecordLatestActionLabel = (record: OutreachEmailRecord): string =>
  resolveEmailRecordLatestAction(record).label;
