import type { ProspectKeyContact } from '../data/key-contact';
import { channelText } from '../rules/contact-badges';
import type { ContactWhatsappState } from '../rules/contact-channels';
import { dialledDigits, formatPhoneForDisplay, PHONE_COUNTRY_CODES } from '../rules/phone';

/** What the buttons say that their work costs, in points. */
export const ContactUnlockCosts = { search: 10, verify: 1, reveal: 50 };

/** What the card of a contact shows of phone and WhatsApp; "-" stands for none. */
export function phoneOf(contact: ProspectKeyContact): { phone: string; shownPhone: string } {
  const phone = channelText(contact.phone);
  // Without "+" nobody knows whether a number begins with a country's code; an extension or "(0)" would become part of it.
  const isWhole = /^\+[\d\s().-]+$/.test(phone) && !phone.includes('(0)');
  const formatted = isWhole ? formatPhoneForDisplay(phone) : phone;
  return { phone, shownPhone: channelText(contact.phone_raw) || formatted };
}

/** Nothing when nobody has asked yet. Whoever has an account written down counts as confirmed. */
export function whatsappStateOf(contact: ProspectKeyContact): ContactWhatsappState | undefined {
  const status = contact.whatsapp_status?.trim().toLowerCase();
  if (channelText(contact.whatsapp) || status === 'valid') return 'confirmed';
  return status ? (status === 'invalid' ? 'not_registered' : 'unknown') : undefined;
}

/**
 * The chat with a number; a link is one already. Written as it is dialled in its own country, it lacks the code that the
 * person's phone may tell.
 */
export function whatsappAddress(value: string, phone = ''): string {
  if (!/^[\d\s()+.-]+$/.test(value)) return value;
  const digits = dialledDigits(value);
  const abroad = /^\s*(?:\+|00)/;
  const known = abroad.test(phone) ? dialledDigits(phone) : '';
  if (abroad.test(value) || !known) return `https://wa.me/${digits}`;
  const national = digits.replace(/^0/, '');
  const code =
    digits === national ? '' : (PHONE_COUNTRY_CODES.find((start) => known.startsWith(start)) ?? '');
  return `https://wa.me/${known.endsWith(national) ? known : code + national}`;
}

/** A found address may hold signs that would add receivers or text to the mail. */
export const mailAddress = (email: string): string =>
  `mailto:${email.split('@').map(encodeURIComponent).join('@')}`;

export const formatLinkedinDisplayUrl = (address: string): string =>
  address.replace(/^https?:\/\//i, '').replace(/\/$/, '');
