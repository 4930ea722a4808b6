import { jsonRequest, type ApiResult } from '@/core/http';
import type { ProspectCompany } from '../company';
import { storedName } from '../key-contact';
import { readCompany } from '../read-company';
import { dataOf, holding, request } from './request';

/**
 * The paid ways to somebody's address and number. A refusal carries its reason as `errorCode`, see `rules/contact-channels.ts`;
 * `refreshCredit` of the points store shows what was charged.
 */

/** Says which of a company's people is meant. */
interface ContactOfCompany {
  name?: string | undefined;
  email?: string | undefined;
  /** Its place among the company's people. */
  index?: number | undefined;
}

/** Sends a text only where there is one. */
const given = (value: string | undefined) => value?.trim() || undefined;
const whoIs = ({ name = '', email, index }: ContactOfCompany) => ({
  email: given(email),
  name: given(storedName({ name, email })),
  index,
});

/** Looks for an address in other sources, and gives the company with what was found. */
export const unlockProspectContact = async (
  companyId: number,
  { name, personId }: { name: string; personId?: string | undefined },
): Promise<ApiResult<ProspectCompany>> =>
  dataOf(
    await request(
      `/companies/${companyId}/unlock-contact`,
      jsonRequest('POST', { name, person_id: given(personId) }),
    ),
    readCompany,
  );

/** Finds out anew whether mail to an address arrives. */
export const verifyProspectContactEmail = async (
  companyId: number,
  { name, email, personId }: { name: string; email?: string | undefined; personId?: string | undefined },
): Promise<ApiResult<ProspectCompany>> =>
  dataOf(
    await request(
      `/companies/${companyId}/verify-contact-email`,
      jsonRequest('POST', {
        name: storedName({ name, email }),
        email: given(email),
        person_id: given(personId),
      }),
    ),
    readCompany,
  );

interface PhoneReveal {
  /** "ready": the number stands in the company. */
  status: 'ready' | 'pending';
  /** While pending: asking again with it goes on with the same order. */
  request_id?: string;
  charged?: boolean;
  points_charged?: number;
}

export const revealProspectContactPhone = async (
  companyId: number,
  { requestId, ...contact }: ContactOfCompany & { requestId?: string | undefined },
): Promise<ApiResult<PhoneReveal>> =>
  dataOf(
    await request(
      `/companies/${companyId}/contact-phone`,
      jsonRequest('POST', { ...whoIs(contact), request_id: given(requestId) }),
    ),
    holding<PhoneReveal>(({ status }) => status === 'ready' || status === 'pending'),
  );

/** Whether a number is registered with WhatsApp; null when nobody could tell. */
export const checkProspectContactWhatsapp = async (
  companyId: number,
  { phone, ...contact }: ContactOfCompany & { phone?: string | undefined },
): Promise<ApiResult<{ has_whatsapp: boolean | null }>> =>
  dataOf(
    await request(
      `/companies/${companyId}/contact-whatsapp`,
      jsonRequest('POST', { ...whoIs(contact), phone: given(phone) }),
    ),
    holding<{ has_whatsapp: boolean | null }>(() => true),
  );
