import {
  DELIVERY_STATES,
  deliveryBadge,
  readDeliveryState,
  type DeliveryState,
} from '../../parts/delivery-badge';
import type { EmailTrackingBadgeSpec } from '../../parts/OutreachEmailTrackingBadge';
import type { OutreachOverviewAction } from './data';

/** Rules for the mail behind an action of the overview. */

const normalize = (text: string | undefined): string => text?.trim().toLowerCase() ?? '';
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

/** Whether the action has a link: to its mail or, without a record's id, to the list of the company's mails. */
export const canOpenOverviewEmailRecord = (action: OutreachOverviewAction): boolean =>
  isEmailOverviewAction(action) &&
  (resolveOverviewEmailRecordId(action) !== null || isInbound(action) || isExecuted(action));

/** Whether the mail was sent or received, or its sending has failed. */
export const isPastMail = (action: OutreachOverviewAction): boolean =>
  canOpenOverviewEmailRecord(action) ||
  (isEmailOverviewAction(action) &&
    (normalize(action.email_status) !== '' || action.bounced === true || normalize(action.read_at) !== ''));

/** The contact's address; null if it is already shown as the name. */
export function resolveOverviewActionEmailAddress({
  contact_email,
  contact_name,
}: OutreachOverviewAction): string | null {
  const address = contact_email?.trim();
  return address && normalize(address) !== normalize(contact_name) ? address : null;
}

const DELIVERY_OF_STATE: Partial<Record<string, DeliveryState>> = {
  responded: 'replied',
  bounced: 'bounced',
  failed: 'failed',
  read: 'opened',
  sent: 'delivered',
};
export function resolveOverviewActionEmailBadge(
  action: OutreachOverviewAction,
): EmailTrackingBadgeSpec | null {
  if (!isPastMail(action)) return null;
  const known = [
    readDeliveryState(action.email_status),
    DELIVERY_OF_STATE[normalize(action.state)],
    isInbound(action) && 'replied',
    action.bounced && 'bounced',
    normalize(action.read_at) && 'opened',
  ];
  // The first match is the most important state.
  const state = DELIVERY_STATES.find((each) => known.includes(each));
  return state ? deliveryBadge(state, action) : null;
}

interface OverviewDayEmailSummary {
  email: string | null;
  badge: EmailTrackingBadgeSpec | null;
  recordId: number | null;
}
/** The mail shown for a collapsed day. */
export function resolveOverviewDayEmailSummary(
  actions: readonly OutreachOverviewAction[],
): OverviewDayEmailSummary | null {
  const mails = actions.filter(isPastMail).map((action) => ({
    email: resolveOverviewActionEmailAddress(action),
    badge: resolveOverviewActionEmailBadge(action),
    recordId: resolveOverviewEmailRecordId(action),
  }));
  const summary = mails.find(({ email, recordId }) => email || recordId) ?? mails[0];
  return summary && (summary.email || summary.badge || summary.recordId) ? summary : null;
}
