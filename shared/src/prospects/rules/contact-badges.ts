import { onceFor } from '@/platform/once-for';
import type { ProspectKeyContact } from '../data/key-contact';

/** A channel of a contact, shown as a small badge beside the name. */

export interface ContactChannelBadge {
  /** Unique within a contact. */
  kind: 'email-verified' | 'whatsapp' | 'email' | 'phone' | 'linkedin';
  label: string;
  tone: 'verified' | 'neutral' | 'linkedin';
  tooltip: string;
}

const VERIFIED_KINDS: readonly ContactChannelBadge['kind'][] = ['email-verified', 'whatsapp'];

/** Trims a channel's value; "-" means none. */
export const channelText = (value: string | null | undefined): string =>
  value?.trim() === '-' ? '' : (value?.trim() ?? '');

const badgesOf = onceFor((contact: ProspectKeyContact): ContactChannelBadge[] => {
  const email = channelText(contact.email);
  const phone = channelText(contact.phone);
  const hasWhatsapp =
    channelText(contact.whatsapp) !== '' || contact.whatsapp_status?.trim().toLowerCase() === 'valid';
  const badges: (ContactChannelBadge | false)[] = [
    email !== '' &&
      contact.email_status === 'valid' && {
        kind: 'email-verified',
        label: '邮箱',
        tone: 'verified',
        tooltip: `邮箱已验证（可直接发信）：${email}`,
      },
    hasWhatsapp && { kind: 'whatsapp', label: 'WA', tone: 'verified', tooltip: 'WhatsApp 已确认可用' },
    email !== '' &&
      contact.email_status === 'unknown' && {
        kind: 'email',
        label: '邮箱',
        tone: 'neutral',
        tooltip: `有邮箱（待验证）：${email}`,
      },
    phone !== '' && {
      kind: 'phone',
      label: '电话',
      tone: 'neutral',
      tooltip: `有电话：${channelText(contact.phone_raw) || phone}`,
    },
    channelText(contact.linkedin) !== '' && {
      kind: 'linkedin',
      label: '领英',
      tone: 'linkedin',
      tooltip: '有领英主页，进详情可查看',
    },
  ];
  return badges.filter((badge) => badge !== false);
});
export const contactChannelBadges = (contact: ProspectKeyContact | null | undefined): ContactChannelBadge[] =>
  contact ? badgesOf(contact) : [];

const hasVerifiedChannel = (contact: ProspectKeyContact): boolean =>
  contactChannelBadges(contact).some(({ kind }) => VERIFIED_KINDS.includes(kind));
const contactChannelCount = (contact: ProspectKeyContact): number => contactChannelBadges(contact).length;

/** Sorts contacts with a verified channel first, then by their number of channels. */
export const sortKeyContactsByChannelRichness = (
  contacts: readonly ProspectKeyContact[],
): ProspectKeyContact[] =>
  contacts
    .map((contact) => ({
      contact,
      isVerified: hasVerifiedChannel(contact),
      count: contactChannelCount(contact),
    }))
    .toSorted((a, b) => Number(b.isVerified) - Number(a.isVerified) || b.count - a.count)
    .map(({ contact }) => contact);

interface ProspectCardEmailStats {
  emailCount: number;
  verifiedEmailCount: number;
}

/** Counts the addresses of contacts and company; a shared one counts twice. */
export function prospectCardEmailStats(
  contacts: readonly ProspectKeyContact[],
  email_addresses: readonly string[] | null | undefined,
): ProspectCardEmailStats {
  const reachable = contacts.filter(({ email }) => channelText(email));
  return {
    emailCount: reachable.length + (email_addresses ?? []).filter(channelText).length,
    verifiedEmailCount: reachable.filter(({ email_status }) => email_status === 'valid').length,
  };
}
