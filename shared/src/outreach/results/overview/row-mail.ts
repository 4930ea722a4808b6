import {
  DELIVERY_STATES,
  deliveryBadge,
  readDeliveryState,
  type DeliveryState,
} from '../../parts/delivery-badge';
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

export const canOpenOverviewEmailRecord = (row: OutreachOverviewAction): boolean =>
  isEmailOverviewAction(row) &&
  (resolveOverviewEmailRecordId(row) !== null || isInbound(row) || isExecuted(row));

/** Whether the mail was received, sent or at least attempted, and is not only planned. */
export const isPastMail = (row: OutreachOverviewAction): boolean =>
  canOpenOverviewEmailRecord(row) ||
  (isEmailOverviewAction(row) &&
    (normalize(row.email_status) !== '' || row.bounced === true || normalize(row.read_at) !== ''));

/** The contact's address; null if it is already shown as the name. */
export function resolveOverviewActionEmailAddress(
  { contact_email, contact_name }: OutreachOverviewAction,
  name = contact_name,
): string | null {
  const address = contact_email?.trim();
  return address && normalize(address) !== normalize(name) ? address : null;
}

const DELIVERY_OF_STATE: Partial<Record<string, DeliveryState>> = {
  responded: 'replied',
  bounced: 'bounced',
  failed: 'failed',
  read: 'opened',
  sent: 'delivered',
};
export function resolveOverviewActionEmailBadge(row: OutreachOverviewAction): EmailTrackingBadgeSpec | null {
  if (!isPastMail(row)) return null;
  const known = [
    readDeliveryState(row.email_status),
    DELIVERY_OF_STATE[normalize(row.state)],
    isInbound(row) && 'replied',
    row.bounced && 'bounced',
    normalize(row.read_at) && 'opened',
  ];
  // The first match is the most important state.
  const state = DELIVERY_STATES.find((each) => known.includes(each));
  return state ? deliveryBadge(state, row) : null;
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
  const mails = rows.filter(isPastMail).map((row) => ({
    email: resolveOverviewActionEmailAddress(row),
    badge: resolveOverviewActionEmailBadge(row),
    recordId: resolveOverviewEmailRecordId(row),
  }));
  const summary = mails.find(({ email, recordId }) => email || recordId) ?? mails[0];
  return summary && (summary.email || summary.badge || summary.recordId) ? summary : null;
}
