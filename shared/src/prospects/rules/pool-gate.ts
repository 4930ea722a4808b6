import type { ProspectCompany } from '../data/company';
import { isRecord } from '@/platform/is-record';

/** Assistants send mails, so a company can join a pool only if it or one of its contacts has an address. */

type PoolEmailBlock = 'no_key_contact' | 'no_key_contact_email';
type PoolEmailGateResult = { status: 'ok' } | { status: 'blocked'; reason: PoolEmailBlock };
interface PoolEmailGateSummary {
  noKeyContact: number;
  noKeyContactEmail: number;
}

const isPlainMailbox = (value: unknown): boolean =>
  typeof value === 'string' && !['', '-'].includes(value.trim());

/** Expects the contacts as stored: one without a name counts too. */
export function evaluatePoolEmailGate(key_contact: unknown, email_addresses: unknown): PoolEmailGateResult {
  const contacts = [key_contact].flat().filter(isRecord);
  const own: unknown[] = Array.isArray(email_addresses) ? email_addresses : [];
  if (contacts.some(({ email }) => isPlainMailbox(email)) || own.some(isPlainMailbox))
    return { status: 'ok' };
  return { status: 'blocked', reason: contacts.length ? 'no_key_contact_email' : 'no_key_contact' };
}

export const gateOfCompany = ({ key_contact, email_addresses }: ProspectCompany): PoolEmailGateResult =>
  evaluatePoolEmailGate(key_contact, email_addresses);

export function summarizePoolEmailGate(results: readonly PoolEmailGateResult[]): PoolEmailGateSummary {
  const reasons = results.flatMap((result) => (result.status === 'blocked' ? result.reason : []));
  const noKeyContact = reasons.filter((reason) => reason === 'no_key_contact').length;
  return { noKeyContact, noKeyContactEmail: reasons.length - noKeyContact };
}

const poolEmailBlockLabel = (reason: PoolEmailBlock): string =>
  reason === 'no_key_contact' ? '没有关键联系人' : '关键联系人没有邮箱';

/** Returns why a company cannot join, or undefined if it can. */
export function poolEmailSelectionBlock(key_contact: unknown, email_addresses: unknown): string | undefined {
  const result = evaluatePoolEmailGate(key_contact, email_addresses);
  return result.status === 'blocked' ? poolEmailBlockLabel(result.reason) : undefined;
}

/** Describes how many companies are blocked, and why. */
export function poolEmailGateHint({
  noKeyContact,
  noKeyContactEmail,
}: PoolEmailGateSummary): string | undefined {
  const parts = [
    noKeyContactEmail > 0 && `${noKeyContactEmail} 家关键联系人没有邮箱（含未解锁）`,
    noKeyContact > 0 && `${noKeyContact} 家没有关键联系人`,
  ].filter(Boolean);
  return parts.length ? `${parts.join('，')}，不可加入` : undefined;
}
