import type { ProspectKeyContact } from '../data/key-contact';
import { channelText } from '../rules/contact-badges';
import type { ContactWhatsappState } from '../rules/contact-channels';
import { dialledDigits, formatPhoneForDisplay, PHONE_COUNTRY_CODES } from '../rules/phone';

/** Prices displayed on the buttons, in points. */
export const ContactUnlockCosts = { search: 10, verify: 1, reveal: 50 };

/** Returns the number as stored and as displayed; "-" means none. */
export function phoneOf(contact: ProspectKeyContact): { phone: string; displayPhone: string } {
  const phone = channelText(contact.phone);
  // Without "+" it is unclear whether a number starts with a country code; an extension or "(0)" would become part of
  // it.
  const isWhole = /^\+[\d\s().-]+$/.test(phone) && !phone.includes('(0)');
  const formatted = isWhole ? formatPhoneForDisplay(phone) : phone;
  return { phone, displayPhone: channelText(contact.phone_raw) || formatted };
}

/** Returns undefined if the number was never checked. A stored account counts as confirmed. */
export function whatsappStateOf(contact: ProspectKeyContact): ContactWhatsappState | undefined {
  const status = contact.whatsapp_status?.trim().toLowerCase();
  if (channelText(contact.whatsapp) || status === 'valid') return 'confirmed';
  return status ? (status === 'invalid' ? 'not_registered' : 'unknown') : undefined;
}

/**
 * Returns the link to a chat with a number; links are returned unchanged. A number without a country code gets the
 * one of the contact's phone.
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

/** Encodes the address: it may contain characters that would add receivers or text to the mail. */
export const mailAddress = (email: string): string =>
  `mailto:${email.split('@').map(encodeURIComponent).join('@')}`;

export const formatLinkedinDisplayUrl = (address: string): string =>
  address.replace(/^https?:\/\//i, '').replace(/\/$/, '');
