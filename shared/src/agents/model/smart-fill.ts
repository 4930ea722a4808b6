import { isRecord } from '@/platform/is-record';
import { isSame } from '@/platform/rebase';
import { buildDefaultPromptSlots } from './agent-form';
import { isBlank } from './blank';
import { isContactPolicyEnabled } from './contact-policy';
import type { AgentCreateRequest, AgentPromptSlots } from './record';

// A smart fill takes the form's values from a web site, uploaded files or the user's knowledge base.

export const MAX_SMART_CONFIG_FILES = 5;
export const MAX_SMART_CONFIG_FILE_MB = 20;
export const SMART_CONFIG_FILE_ACCEPT =
  '.pdf,.doc,.docx,.xls,.xlsx,.ppt,.pptx,.png,.jpg,.jpeg,.webp,.txt,.csv';

/** A file with information about the user's company. */
export interface SmartConfigFile {
  id: string;
  name: string;
  /** 0 to 100. */
  progress: number;
  status: 'uploading' | 'success' | 'failed';
  fileKey?: string;
}
export const isUploading = (files: readonly SmartConfigFile[]): boolean =>
  files.some(({ status }) => status === 'uploading');

/** Whether a smart fill changes only empty fields or all. */
export type SmartFillMode = 'fill_empty' | 'replace';

/** The result of a smart fill, not yet applied. */
export interface AgentAutofillResult {
  url: string;
  preferences: AgentPromptSlots;
  applyMode: SmartFillMode;
}

/** Returns the company's web address or name, as entered for the smart fill. */
export const readCompanyUrl = ({ prompt_slots }: Pick<AgentCreateRequest, 'prompt_slots'>): string =>
  prompt_slots.autofill_meta?.source_url ?? '';

const isEmpty = (value: unknown): boolean =>
  isBlank(value) || (typeof value === 'object' && Object.keys(value ?? {}).length === 0);

function fillEmpty(current: unknown, result: Record<string, unknown>): Record<string, unknown> {
  const filled: Record<string, unknown> = isRecord(current) ? { ...current } : {};
  for (const [name, value] of Object.entries(result)) {
    if (value === undefined || value === null) continue;
    if (isRecord(value)) filled[name] = fillEmpty(filled[name], value);
    else if (isEmpty(filled[name])) filled[name] = value;
  }
  return filled;
}

/** Applies a smart fill to the configuration. `autofill_meta` is always replaced, since it describes the latest fill. */
export function applyAutofillPreferences(
  current: AgentPromptSlots | undefined,
  preferences: AgentPromptSlots,
  mode: SmartFillMode,
): AgentPromptSlots {
  if (mode === 'replace') return preferences;
  const { autofill_meta } = preferences;
  return { ...fillEmpty(current, { ...preferences }), ...(autofill_meta ? { autofill_meta } : {}) };
}

/** Whether a value is set and differs from that of a new agent. */
const differs = (value: unknown, initial: unknown): boolean =>
  value !== undefined && value !== null && value !== initial;

type Slots = AgentPromptSlots;
const hasSellerContent = ({ seller = {} }: Slots): boolean =>
  [seller.company_name, seller.main_products, seller.selling_points].some((text) => !isBlank(text));

const hasIcpContent = ({ icp = {} }: Slots): boolean => Object.values(icp).some((value) => !isEmpty(value));

const hasPriorityUserChanges = ({ priority = {} }: Slots, initial: Slots): boolean =>
  (['p1', 'p2', 'p3'] as const).some((grade) => differs(priority[grade], initial.priority?.[grade]));

/** A new agent has all of these. Unlike in other sections, a missing one counts as removed by the user. */
const CONTACT_DEFAULTS = ['accepted_channels', 'allow_generic_email', 'email_verification'] as const;
const hasContactPolicyUserChanges = (slots: Slots, initial: Slots): boolean =>
  !isContactPolicyEnabled(slots) ||
  !isEmpty(slots.contact_policy?.target_titles) ||
  CONTACT_DEFAULTS.some((field) => !isSame(slots.contact_policy?.[field], initial.contact_policy?.[field]));

const hasEmailStyleUserChanges = ({ email_style: mail }: Slots, { email_style: initial }: Slots): boolean =>
  mail?.enabled === true ||
  !isBlank(mail?.outreach_target) ||
  !isBlank(mail?.tone_notes) ||
  differs(mail?.language, initial?.language) ||
  differs(mail?.max_words, initial?.max_words);

/** Whether the form has user input that a smart fill could overwrite. */
export function hasUserFilledAutofillFields({
  prompt_slots: slots,
}: Pick<AgentCreateRequest, 'prompt_slots'>): boolean {
  const initial = buildDefaultPromptSlots();
  return (
    hasSellerContent(slots) ||
    hasIcpContent(slots) ||
    hasPriorityUserChanges(slots, initial) ||
    hasContactPolicyUserChanges(slots, initial) ||
    hasEmailStyleUserChanges(slots, initial)
  );
}
