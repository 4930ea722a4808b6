import { sendChange, type ApiResult } from '@/core/http';
import type { ProspectCompany } from '../company';
import { storedName } from '../key-contact';
import { readCompany } from '../read-company';
import { parsed, recordIf } from './request';

/**
 * Requests for a contact's address and number. All but the check with WhatsApp cost points: `contacts/` stores and follows them, and emits
 * `credit_done` afterwards to update the balance. A refusal has its reason in `errorCode`, see `rules/contact-channels.ts`.
 */

/** Identifies a contact within a company. */
interface ContactOfCompany {
  name?: string | undefined;
  email?: string | undefined;
}

const textOrUndefined = (value: string | undefined) => value?.trim() || undefined;
const contactParams = ({ name = '', email }: ContactOfCompany) => ({
  email: textOrUndefined(email),
  name: textOrUndefined(storedName({ name, email })),
});

/** Searches other sources for an address; returns the updated company. */
export const unlockProspectContact = (
  companyId: number,
  { name, personId }: { name: string; personId?: string | undefined },
): Promise<ApiResult<ProspectCompany>> =>
  sendChange(
    'POST',
    `/prospect/companies/${companyId}/unlock-contact`,
    { name, person_id: textOrUndefined(personId) },
    'followed',
    parsed(readCompany),
  );

/** Verifies again whether an address receives mail. */
export const verifyProspectContactEmail = (
  companyId: number,
  { name, email, personId }: { name: string; email?: string | undefined; personId?: string | undefined },
): Promise<ApiResult<ProspectCompany>> =>
  sendChange(
    'POST',
    `/prospect/companies/${companyId}/verify-contact-email`,
    {
      name: storedName({ name, email }),
      email: textOrUndefined(email),
      person_id: textOrUndefined(personId),
    },
    'followed',
    parsed(readCompany),
  );

export interface PhoneReveal {
  /** "ready": the number is in the company's record. */
  status: 'ready' | 'pending';
  /** While pending: send it with the next request to continue the same order. */
  request_id?: string;
  charged?: boolean;
  points_charged?: number;
}

export const revealProspectContactPhone = (
  companyId: number,
  { requestId, ...contact }: ContactOfCompany & { requestId?: string | undefined },
): Promise<ApiResult<PhoneReveal>> =>
  sendChange(
    'POST',
    `/prospect/companies/${companyId}/contact-phone`,
    { ...contactParams(contact), request_id: textOrUndefined(requestId) },
    'followed',
    parsed(recordIf<PhoneReveal>(({ status }) => status === 'ready' || status === 'pending')),
  );

/** Whether a number is registered with WhatsApp; null if it could not be checked. */
export const checkProspectContactWhatsapp = (
  companyId: number,
  { phone, ...contact }: ContactOfCompany & { phone?: string | undefined },
): Promise<ApiResult<{ has_whatsapp: boolean | null }>> =>
  sendChange(
    'POST',
    `/prospect/companies/${companyId}/contact-whatsapp`,
    { ...contactParams(contact), phone: textOrUndefined(phone) },
    'bestEffort',
    parsed(recordIf<{ has_whatsapp: boolean | null }>(() => true)),
  );
