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

const isInternational = (number: string): boolean => /^\s*(?:\+|00)/.test(number);

/** Returns a number's digits with the country code; if that is missing, with the one of the contact's phone. */
function internationalDigits(number: string, phone: string): string {
  const digits = dialledDigits(number);
  const phoneDigits = isInternational(phone) ? dialledDigits(phone) : '';
  if (isInternational(number) || !phoneDigits) return digits;
  const national = digits.replace(/^0/, '');
  if (phoneDigits.endsWith(national)) return phoneDigits;
  // Only a leading 0 shows that the country code is missing.
  if (national === digits) return digits;
  return (PHONE_COUNTRY_CODES.find((code) => phoneDigits.startsWith(code)) ?? '') + national;
}

/** Returns the link to a WhatsApp chat. The account is a number, which may have a remark, or already a link. */
export function whatsappAddress(contact: Pick<ProspectKeyContact, 'whatsapp' | 'phone'>): string {
  const [account, phone] = [channelText(contact.whatsapp), channelText(contact.phone)];
  return /[a-z]\.[a-z]/i.test(account) ? account : `https://wa.me/${internationalDigits(account, phone)}`;
}

/** Encodes the address: it may contain characters that would add receivers or text to the mail. */
export const mailAddress = (email: string): string => `mailto:${email.split('@').map(encodeText).join('@')}`;

export const formatLinkedinDisplayUrl = (address: string): string =>
  address.replace(/^https?:\/\//i, '').replace(/\/$/, '');
