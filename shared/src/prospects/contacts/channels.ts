import { encodeText } from '@/platform/encode-text';
import type { ProspectKeyContact } from '../data/key-contact';
import { channelText } from '../rules/contact-badges';
import type { ContactWhatsappState } from '../rules/contact-channels';
import { dialledDigits, formatPhoneForDisplay, PHONE_COUNTRY_CODES } from '../rules/phone';

/** Prices displayed on the buttons, in points. */
export const ContactUnlockCosts = { search: 10, verify: 1, reveal: 50 };

/** Returns the number as stored and as displayed; "-" means none. */
export function phoneOf(contact: ProspectKeyContact): { phone: string; displayPhone: string } {
  const phone = channelText(contact.phone);
  // Only numbers with "+" start with a country code. Extensions and "(0)" would be formatted as part of the number.
  const canFormat = /^\+[\d\s().-]+$/.test(phone) && !phone.includes('(0)');
  const formatted = canFormat ? formatPhoneForDisplay(phone) : phone;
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
  const INTERNATIONAL_PREFIX = /^\s*(?:\+|00)/;
  const phoneDigits = INTERNATIONAL_PREFIX.test(phone) ? dialledDigits(phone) : '';
  if (INTERNATIONAL_PREFIX.test(value) || !phoneDigits) return `https://wa.me/${digits}`;
  const national = digits.replace(/^0/, '');
  const countryCode =
    digits === national ? '' : (PHONE_COUNTRY_CODES.find((start) => phoneDigits.startsWith(start)) ?? '');
  return `https://wa.me/${phoneDigits.endsWith(national) ? phoneDigits : countryCode + national}`;
}

/** Encodes the address: it may contain characters that would add receivers or text to the mail. */
export const mailAddress = (email: string): string => `mailto:${email.split('@').map(encodeText).join('@')}`;

export const formatLinkedinDisplayUrl = (address: string): string =>
  address.replace(/^https?:\/\//i, '').replace(/\/$/, '');
