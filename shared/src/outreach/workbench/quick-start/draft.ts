import type { PoolTier } from '@/agents/calls/agents';
import { isUsableAccount } from '../../accounts/account-options';
import type { OutreachConfigDraft } from '../../model/config-draft';
import { DEFAULT_OUTREACH_AVATAR_ID } from '../../model/default-form';
import { buildDefaultOutreachScheduleSettings } from '../../model/schedule-settings';
import { buildDefaultOutreachEmailSteps } from '../../model/email-sequence';
import type { OutreachAuthoringMode, OutreachEmailStep } from '../../model/email-step';
import type {
  OutreachExecutionMode,
  OutreachScheduleSettings,
  OutreachTargeting,
  StoredOutreachPromptSlots,
} from '../../model/form';
import type { OutreachEmailAccount } from '../../model/mailbox';
import type { OutreachQuickStartReadiness } from '../../model/quick-start';
import { DEFAULT_TIMEZONE } from '../../model/timezones';
import { DEFAULT_WORKDAYS } from '../../model/workdays';

export type QuickStartSource = 'kb' | 'prospects' | 'manual';

/** The assistant being set up. Stored on the device, so fields keep their names. */
export interface OutreachQuickStartDraft {
  source: QuickStartSource;
  sourceLabel: string;
  agentName: string;
  /** The id of a built-in avatar, or an image's address. */
  avatarUrl: string | null;
  emailAccountId: number | null;
  /** The mailbox that the user has selected, also while it is disconnected. */
  chosenMailboxId?: number | null;
  linkedinAccountId: number | null;
  channels: string[];
  targetProfileDescription: string;
  excludeRules: string;
  /** HTML. If empty, the service generates one. */
  signature: string;
  executionMode: OutreachExecutionMode;
  /** 0 is Sunday. */
  workdays: number[];
  workHours: string;
  timezone: string;
  /** Null if the user has emptied the field. */
  poolCapacity: number | null;
  /** Groups to take companies from; empty: all. */
  seaGroupIds: number[];
  /** Companies that the user has picked; they take precedence over the groups. */
  companyBasicIds: number[];
  targeting: OutreachTargeting;
  authoringMode: OutreachAuthoringMode;
  emailSteps: OutreachEmailStep[];
  quotePrevious: boolean;
  allowImages: boolean;
  /** Number of companies that the service analysed for the draft. */
  sampleCount: number;
  scheduleSettings: OutreachScheduleSettings;
  company?: StoredOutreachPromptSlots['company'];
  sender?: StoredOutreachPromptSlots['sender'];
  copyPolicy?: StoredOutreachPromptSlots['copy_policy'];
}

/** Data about the user from which a draft is filled. */
export interface QuickStartUserData {
  readiness?: OutreachQuickStartReadiness | undefined;
  mailboxes: readonly OutreachEmailAccount[];
  tier: PoolTier | null;
}

const DEFAULT_QUICK_START_POOL_CAPACITY = 50;
const DEFAULT_NAME = '我的触达助手';
const LABELS: Record<QuickStartSource, string> = {
  kb: '依据：企业档案',
  prospects: '依据：当前潜客',
  manual: '手动填写',
};

const isCount = (value: unknown): value is number =>
  typeof value === 'number' && Number.isFinite(value) && value > 0;
export function clampQuickStartPoolCapacity(value: unknown, limit: number | null | undefined): number {
  const capacity = isCount(value) ? Math.round(value) : DEFAULT_QUICK_START_POOL_CAPACITY;
  return isCount(limit) ? Math.min(capacity, limit) : capacity;
}

/** The defaults that the reset button of "更多配置" restores. */
export const defaultSettings = (tier: PoolTier | null) => ({
  channels: ['email'],
  seaGroupIds: [],
  companyBasicIds: [],
  targeting: { mode: 'profile' as const, countries: [], company_types: [], contact_requirements: [] },
  poolCapacity: clampQuickStartPoolCapacity(undefined, tier?.limit),
  emailSteps: buildDefaultOutreachEmailSteps(),
  authoringMode: 'points' as const,
  quotePrevious: true,
  allowImages: false,
  workdays: DEFAULT_WORKDAYS,
  workHours: '09:00-18:00',
  timezone: DEFAULT_TIMEZONE,
  scheduleSettings: buildDefaultOutreachScheduleSettings(),
});

export function buildInitialDraft(
  { readiness, mailboxes, tier }: QuickStartUserData,
  source: QuickStartSource = 'manual',
): OutreachQuickStartDraft {
  return {
    ...defaultSettings(tier),
    source,
    sourceLabel: LABELS[source],
    agentName: readiness?.default_agent_name || DEFAULT_NAME,
    avatarUrl: null,
    emailAccountId: readiness?.default_email_account_id ?? mailboxes.find(isUsableAccount)?.id ?? null,
    linkedinAccountId: null,
    targetProfileDescription: '',
    excludeRules: '',
    signature: '',
    executionMode: 'semi_auto',
    sampleCount: 0,
  };
}

export const withCompanies = (
  draft: OutreachQuickStartDraft,
  ids: readonly number[],
): OutreachQuickStartDraft => ({
  ...draft,
  companyBasicIds: [...new Set([...draft.companyBasicIds, ...ids])],
});

/** Takes over the mailbox that the user has selected, if any. */
export const withChosenMailbox = (
  draft: OutreachQuickStartDraft,
  { chosenMailboxId, emailAccountId }: OutreachQuickStartDraft,
): OutreachQuickStartDraft => (chosenMailboxId ? { ...draft, chosenMailboxId, emailAccountId } : draft);

/** The customers to whom the assistant is limited. */
export const scopeOf = ({ seaGroupIds, companyBasicIds }: OutreachQuickStartDraft) => ({
  seaGroupIds,
  companyBasicIds,
});

/** Fills the gaps of a generated mail from the default one. */
function completeStep(
  generated: Partial<OutreachEmailStep>,
  index: number,
  defaults: readonly OutreachEmailStep[],
): OutreachEmailStep {
  const template = defaults[index] ?? defaults[0];
  const { id, title, goal, tone, content_points, constraints, notes, attachments, source_template } =
    generated;
  return {
    id: id || `step-${index + 1}`,
    title: title ?? `第 ${index + 1} 封`,
    goal: goal ?? template?.goal ?? '',
    tone: tone ?? template?.tone ?? 'professional',
    content_points: content_points ?? template?.content_points ?? [],
    constraints: constraints ?? template?.constraints ?? [],
    notes: notes ?? '',
    attachments: attachments ?? [],
    ...(typeof source_template === 'string' && { source_template }),
  };
}

/** Creates a draft from the service's; defaults fill the gaps. */
export function applyGeneratedDraft(
  generated: Partial<OutreachConfigDraft>,
  userData: QuickStartUserData,
): OutreachQuickStartDraft {
  const base = buildInitialDraft(userData, generated.source);
  const { email_steps = [], workdays = [], company, sender, copy_policy } = generated;
  return {
    ...base,
    // Without one, the assistant would get another avatar than the preview shows.
    avatarUrl: DEFAULT_OUTREACH_AVATAR_ID,
    sourceLabel: generated.source_label || base.sourceLabel,
    agentName: generated.agent_name || base.agentName,
    emailAccountId: generated.email_account_id ?? base.emailAccountId,
    targetProfileDescription: generated.target_profile_description ?? '',
    excludeRules: generated.exclude_rules ?? '',
    signature: generated.signature ?? '',
    executionMode: generated.execution_mode === 'full_auto' ? 'full_auto' : 'semi_auto',
    workdays: workdays.length ? workdays : base.workdays,
    workHours: generated.work_hours || base.workHours,
    timezone: generated.timezone || base.timezone,
    poolCapacity: clampQuickStartPoolCapacity(
      generated.pool_capacity ?? base.poolCapacity,
      userData.tier?.limit,
    ),
    seaGroupIds: generated.sea_group_ids ?? [],
    companyBasicIds: generated.company_basic_ids ?? [],
    emailSteps: email_steps.length
      ? email_steps.map((step, index) => completeStep(step, index, base.emailSteps))
      : base.emailSteps,
    sampleCount: Number(generated.sample_count) || 0,
    company,
    sender,
    copyPolicy: copy_policy,
  };
}

/**
 * Adapts a draft to data loaded since: limits its capacity, and fills in a missing name and mailbox. Once the draft has a profile
 * or a signature, name and mailbox stay as they are, because the user may have removed them.
 */
export function fillGaps(
  draft: OutreachQuickStartDraft,
  userData: QuickStartUserData,
  isCapacityTouched: boolean,
): OutreachQuickStartDraft {
  const poolCapacity = isCapacityTouched
    ? draft.poolCapacity
    : clampQuickStartPoolCapacity(draft.poolCapacity, userData.tier?.limit);
  if (draft.targetProfileDescription.trim() || draft.signature.trim()) return { ...draft, poolCapacity };
  const defaults = buildInitialDraft(userData, draft.source);
  return {
    ...draft,
    poolCapacity,
    agentName: draft.agentName || defaults.agentName,
    // The user's own choice is not replaced while it is disconnected.
    emailAccountId: draft.emailAccountId ?? (draft.chosenMailboxId ? null : defaults.emailAccountId),
  };
}
