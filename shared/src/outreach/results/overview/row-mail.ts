import type { EmailTrackingBadgeSpec } from '../../parts/OutreachEmailTrackingBadge';
import type { OutreachOverviewAction } from './data';

/** Rules for the mail behind a row of the overview. */

const normalize = (text: string | null | undefined): string => text?.trim().toLowerCase() ?? '';
export const isInbound = ({ direction }: OutreachOverviewAction): boolean =>
  normalize(direction) === 'inbound';

const EXECUTED_EMAIL_STATES = new Set(['sent', 'read', 'bounced', 'failed']);
const isExecuted = ({ state }: OutreachOverviewAction) => EXECUTED_EMAIL_STATES.has(normalize(state));

const isEmailOverviewAction = ({ channel }: OutreachOverviewAction): boolean =>
  normalize(channel) === 'email';

export function resolveOverviewEmailRecordId({ email_record_id }: OutreachOverviewAction): number | null {
  const id = Math.trunc(Number(email_record_id ?? 0));
  return Number.isFinite(id) && id > 0 ? id : null;
}

export const isDeliveredOverviewEmailAction = (row: OutreachOverviewAction): boolean =>
  isEmailOverviewAction(row) &&
  (isInbound(row) ||
    isExecuted(row) ||
    normalize(row.email_status) !== '' ||
    row.bounced === true ||
    normalize(row.read_at) !== '' ||
    resolveOverviewEmailRecordId(row) !== null);

export const canOpenOverviewEmailRecord = (row: OutreachOverviewAction): boolean =>
  isEmailOverviewAction(row) &&
  (resolveOverviewEmailRecordId(row) !== null || isInbound(row) || isExecuted(row));

/** The contact's address; null if it is already shown as the name. */
export function resolveOverviewActionEmailAddress(
  { contact_email, contact_name }: OutreachOverviewAction,
  name = contact_name,
): string | null {
  const address = contact_email?.trim();
  return address && normalize(address) !== normalize(name) ? address : null;
}

export function resolveOverviewActionEmailBadge(row: OutreachOverviewAction): EmailTrackingBadgeSpec | null {
  if (!isDeliveredOverviewEmailAction(row)) return null;
  const [status, state] = [normalize(row.email_status), normalize(row.state)];
  if (isInbound(row) || status === 'replied' || state === 'responded')
    return { kind: 'replied', label: row.reply_unread ? '已回复 · 未读' : '已回复' };
  if (status === 'bounced' || state === 'bounced' || row.bounced)
    return { kind: 'bounced', label: '已退信 · 需换联系人' };
  if (status === 'failed' || state === 'failed') return { kind: 'bounced', label: '发送失败' };
  if (status === 'opened' || state === 'read' || normalize(row.read_at)) {
    const times = Number(row.open_count);
    return { kind: 'opened', label: times > 1 && Number.isFinite(times) ? `已打开 ${times} 次` : '已打开' };
  }
  return status === 'delivered' || state === 'sent' ? { kind: 'unopened', label: '未打开' } : null;
}

interface OverviewDayEmailSummary {
  email: string | null;
  badge: EmailTrackingBadgeSpec | null;
  recordId: number | null;
}
/** The mail shown for a collapsed day. */
export function resolveOverviewDayEmailSummary(
  rows: readonly OutreachOverviewAction[],
): OverviewDayEmailSummary | null {
  const sent = rows.filter(isDeliveredOverviewEmailAction).map((row) => ({
    email: resolveOverviewActionEmailAddress(row),
    badge: resolveOverviewActionEmailBadge(row),
    recordId: resolveOverviewEmailRecordId(row),
  }));
  const summary = sent.find(({ email, recordId }) => email || recordId) ?? sent[0];
  return summary && (summary.email || summary.badge || summary.recordId) ? summary : null;
}
