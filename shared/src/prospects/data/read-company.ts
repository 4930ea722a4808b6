import {
  anyRecord,
  anything,
  flag,
  idOrText,
  listOf,
  number,
  record,
  text,
  type Reader,
} from '@/core/http/read-record';
import { isRecord } from '@/platform/is-record';
import type {
  CompanyChatLink,
  CompanyOutreachAgent,
  CompanyOutreachReturn,
  CompanyReportFile,
  CompanySeaGroup,
  ProspectCompany,
  RawContact,
  TradePresenceEntry,
} from './company';
import type { ProspectTag } from './tag';

/**
 * Parses companies. A value of the wrong type is converted if its meaning is clear (a number sent as text), else it
 * becomes null. Fields that were not sent stay absent, because stores merge responses into the records they have.
 */

const contact = record<RawContact>({
  contact_uid: text,
  person_id: text,
  name: text,
  full_name: text,
  title: text,
  role: text,
  email: text,
  email_status: text,
  email_verified_at: text,
  email_locked: flag,
  has_email: flag,
  unlockable: flag,
  linkedin: text,
  twitter: text,
  phone: text,
  phone_raw: text,
  phone_source: text,
  phone_revealed_at: text,
  whatsapp: text,
  whatsapp_status: text,
  whatsapp_checked_at: text,
});

const contacts = listOf(contact);

/** Tags without a name are dropped: there would be nothing to show. */
export const readTag = record<ProspectTag>(
  {
    id: number,
    name: text,
    color: text,
    sort_order: number,
    tag_type: text,
    // Validated where the filter is used.
    filter_criteria: anyRecord,
    user_id: idOrText,
    is_deleted: flag,
  },
  { required: ['id', 'name'] },
);

const chatLink = record<CompanyChatLink>({
  chat_id: idOrText,
  chat: record<NonNullable<CompanyChatLink['chat']>>(
    { id: idOrText, name: text, created_at: text },
    { required: ['id'] },
  ),
  additional_info: anything,
  files: listOf(
    record<CompanyReportFile>(
      { id: idOrText, key: text, chat_id: idOrText, meta: record({ file_name: text }) },
      { required: ['id'] },
    ),
  ),
});

export const readCompany: Reader<ProspectCompany> = record<ProspectCompany>(
  {
    id: number,
    user_id: text,
    display_name: text,
    domain: text,
    website_url: text,
    description: text,
    prospect_type: text,
    country_code: text,
    employees: text,
    industry: text,
    location: text,
    phone: text,
    email_addresses: listOf(text),
    key_words: listOf(text),
    facebook: text,
    linkedin: text,
    twitter: text,
    instagram: text,
    crunchbase: text,
    whatsapp: text,
    // The service may send one contact instead of a list.
    key_contact: (value) => contacts(isRecord(value) ? [value] : value),
    company_empty: flag,
    priority: text,
    tags: listOf(readTag),
    sea_groups: listOf(
      record<CompanySeaGroup>(
        { id: number, name: text, is_default: flag, sort_order: number },
        { required: ['id', 'name'] },
      ),
    ),
    outreach_agent: record<CompanyOutreachAgent>({ id: number, name: text }, { required: ['id'] }),
    outreach_return: record<CompanyOutreachReturn>({
      last_followed_at: text,
      agent_name: text,
      reason: text,
    }),
    status: text,
    has_background_check: flag,
    background_check_in_progress: flag,
    acquisition_role: text,
    is_latest_acquisition_round: flag,
    is_agent_acquired: flag,
    unlock_contacts_unit_points: number,
    trade_presence: listOf(
      record<TradePresenceEntry>({
        data_source: text,
        total: number,
        start_date: text,
        end_date: text,
        updated_at: text,
      }),
    ),
    trade_record: listOf(anything),
    chats: listOf(chatLink),
    chat_card_ids: listOf(number),
    is_read: flag,
    is_deleted: flag,
    deleted_at: text,
    created_at: text,
    updated_at: text,
  },
  { required: ['id'] },
);

export const readTags = listOf(readTag);
/** Returns null if the input is not a list; invalid companies are left out. */
export const readCompanies = listOf(readCompany);
