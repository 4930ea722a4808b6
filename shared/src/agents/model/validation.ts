import { parseCommaTags } from '../comma-tags';
import { isBlank, isFilledList } from './blank';
import { contactPolicyAcceptsEmail, isContactPolicyEnabled } from './contact-policy';
import { isEmailStyleEnabled, isValidAgentEmailLength } from './email-style';
import { AGENT_ALL_LEAD_COUNT_OPTIONS } from './options';
import type { AgentCreateRequest } from './record';

const SECTIONS = ['seller', 'icp', 'contact_policy', 'email_style'] as const;
type AgentSectionKey = (typeof SECTIONS)[number];

export interface AgentFormValidation {
  isValid: boolean;
  fieldErrors: Record<string, boolean>;
  sectionErrors: Partial<Record<AgentSectionKey, boolean>>;
  /** The first section to scroll to; null also if the name is missing, which is above all sections. */
  firstErrorSection: AgentSectionKey | null;
}

const AGENT_FIELD_ERROR_MESSAGES = {
  name: '请填写获客任务名称',
  'seller.company_name': '请填写你的公司名称',
  'seller.main_products': '请填写你的主营产品',
  'icp.countries': '请选择至少一个国家或地区',
  'icp.headcount_ranges': '请选择目标公司规模',
  'icp.purchased_products': '请填写目标客户的采购产品',
  'icp.company_types': '请选择至少一个公司类型',
  'run.target_lead_count': '请选择每次要找的客户数量',
  'contact_policy.accepted_channels': '请选择至少一种联系方式',
  'contact_policy.allow_generic_email': '请选择是否接受通用邮箱',
  'contact_policy.email_verification': '请选择是否需要验证邮箱',
  'email_style.outreach_target': '请填写开发信目标',
  'email_style.language': '请选择邮件语言',
  'email_style.max_words': '请选择邮件长度',
  'email_style.tone_notes': '请填写邮件语气要求',
} as const;
export type AgentFieldKey = keyof typeof AGENT_FIELD_ERROR_MESSAGES;

function missingFields({ name, prompt_slots: slots }: AgentCreateRequest): AgentFieldKey[] {
  const { seller, icp, run, contact_policy: contacts, email_style: mail } = slots;
  const findsContacts = isContactPolicyEnabled(slots);
  const findsEmail = findsContacts && contactPolicyAcceptsEmail(slots);
  const writesMail = isEmailStyleEnabled(slots);
  const missing: Record<AgentFieldKey, boolean> = {
    name: isBlank(name),
    'seller.company_name': isBlank(seller?.company_name),
    'seller.main_products': isBlank(seller?.main_products),
    'icp.countries': !parseCommaTags(icp?.countries ?? '').length,
    'icp.headcount_ranges': !isFilledList(icp?.headcount_ranges),
    'icp.purchased_products': isBlank(icp?.purchased_products),
    'icp.company_types': !isFilledList(icp?.company_types),
    'run.target_lead_count': !AGENT_ALL_LEAD_COUNT_OPTIONS.includes(run?.target_lead_count ?? 0),
    'contact_policy.accepted_channels': findsContacts && !isFilledList(contacts?.accepted_channels),
    'contact_policy.allow_generic_email': findsEmail && isBlank(contacts?.allow_generic_email),
    'contact_policy.email_verification': findsEmail && isBlank(contacts?.email_verification),
    'email_style.outreach_target': writesMail && isBlank(mail?.outreach_target),
    'email_style.language': writesMail && isBlank(mail?.language),
    'email_style.max_words': writesMail && !isValidAgentEmailLength(mail?.max_words),
    'email_style.tone_notes': writesMail && isBlank(mail?.tone_notes),
  };
  return (Object.keys(missing) as AgentFieldKey[]).filter((key) => missing[key]);
}

/** The section that contains a field; the number of companies per run is in the customer profile. */
const sectionOf = (key: AgentFieldKey): AgentSectionKey | undefined =>
  key.startsWith('run.') ? 'icp' : SECTIONS.find((section) => key.startsWith(`${section}.`));

export function validateAgentForm(form: AgentCreateRequest): AgentFormValidation {
  const missing = missingFields(form);
  const invalid = SECTIONS.filter((section) => missing.some((key) => sectionOf(key) === section));
  return {
    isValid: !missing.length,
    fieldErrors: Object.fromEntries(missing.map((key) => [key, true])),
    sectionErrors: Object.fromEntries(invalid.map((section) => [section, true])),
    firstErrorSection: missing.includes('name') ? null : (invalid[0] ?? null),
  };
}

/** The error of a field, shown after the first attempt to save. */
export const getAgentFieldErrorText = (
  { fieldErrors }: AgentFormValidation,
  showErrors: boolean,
  key: AgentFieldKey,
): string | undefined => (showErrors && fieldErrors[key] ? AGENT_FIELD_ERROR_MESSAGES[key] : undefined);
