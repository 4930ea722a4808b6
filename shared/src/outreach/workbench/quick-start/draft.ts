import type { PoolTier } from '@/agents/calls/agents';
import { isUsableAccount } from '../../accounts/account-options';
import type { OutreachConfigDraft } from '../../model/config-draft';
import { buildDefaultOutreachScheduleSettings, DEFAULT_OUTREACH_AVATAR_ID } from '../../model/default-form';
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

export type QuickStartSource = 'kb' | 'prospects' | 'manual';

/** The assistant that is being prepared. */
export interface OutreachQuickStartDraft {
  source: QuickStartSource;
  sourceLabel: string;
  agentName: string;
  avatarUrl: string | null;
  emailAccountId: number | null;
  linkedinAccountId: number | null;
  channels: string[];
  targetProfileDescription: string;
  excludeRules: string;
  /** HTML; empty: the service writes one. */
  signature: string;
  executionMode: OutreachExecutionMode;
  /** 0 is Sunday. */
  workdays: number[];
  workHours: string;
  timezone: string;
  /** Null: the user has emptied the field. */
  poolCapacity: number | null;
  /** Where companies are taken from; none: everywhere. */
  seaGroupIds: number[];
  companyBasicIds: number[];
  targeting: OutreachTargeting;
  authoringMode: OutreachAuthoringMode;
  emailSteps: OutreachEmailStep[];
  quotePrevious: boolean;
  allowImages: boolean;
  /** From so many companies the service has drawn it up. */
  sampleCount: number;
  scheduleSettings: OutreachScheduleSettings;
  company?: StoredOutreachPromptSlots['company'];
  sender?: StoredOutreachPromptSlots['sender'];
  copyPolicy?: StoredOutreachPromptSlots['copy_policy'];
}

/** What is known of the user when a draft is begun. */
export interface QuickStartKnown {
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

/** Everything below "更多配置" that can be put back. */
export const usualSettings = (tier: PoolTier | null) => ({
  channels: ['email'],
  seaGroupIds: [],
  companyBasicIds: [],
  targeting: { mode: 'profile' as const, countries: [], company_types: [], contact_requirements: [] },
  poolCapacity: clampQuickStartPoolCapacity(undefined, tier?.limit),
  emailSteps: buildDefaultOutreachEmailSteps(),
  authoringMode: 'points' as const,
  quotePrevious: true,
  allowImages: false,
  workdays: [1, 2, 3, 4, 5],
  workHours: '09:00-18:00',
  timezone: 'Asia/Shanghai',
  scheduleSettings: buildDefaultOutreachScheduleSettings(),
});

export function buildInitialDraft(
  { readiness, mailboxes, tier }: QuickStartKnown,
  source: QuickStartSource = 'manual',
): OutreachQuickStartDraft {
  return {
    ...usualSettings(tier),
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

/** A mail as the service has drafted it; what it leaves out is as usual. */
function completeStep(
  given: Partial<OutreachEmailStep>,
  place: number,
  usual: readonly OutreachEmailStep[],
): OutreachEmailStep {
  const like = usual[place] ?? usual[0];
  const { id, title, goal, tone, content_points, constraints, notes, attachments, source_template } = given;
  return {
    id: id || `step-${place + 1}`,
    title: title ?? `第 ${place + 1} 封`,
    goal: goal ?? like?.goal ?? '',
    tone: tone ?? like?.tone ?? 'professional',
    content_points: content_points ?? like?.content_points ?? [],
    constraints: constraints ?? like?.constraints ?? [],
    notes: notes ?? '',
    attachments: attachments ?? [],
    ...(typeof source_template === 'string' && { source_template }),
  };
}

/** What the service has drawn up begins anew; only what it leaves out is as usual. */
export function applyGeneratedDraft(
  given: Partial<OutreachConfigDraft>,
  known: QuickStartKnown,
): OutreachQuickStartDraft {
  const base = buildInitialDraft(known, given.source);
  const { email_steps = [], workdays = [], company, sender, copy_policy } = given;
  return {
    ...base,
    // The preview shows a face: it is the one that the assistant gets.
    avatarUrl: DEFAULT_OUTREACH_AVATAR_ID,
    sourceLabel: given.source_label || base.sourceLabel,
    agentName: given.agent_name || base.agentName,
    emailAccountId: given.email_account_id ?? base.emailAccountId,
    targetProfileDescription: given.target_profile_description ?? '',
    excludeRules: given.exclude_rules ?? '',
    signature: given.signature ?? '',
    executionMode: given.execution_mode === 'full_auto' ? 'full_auto' : 'semi_auto',
    workdays: workdays.length ? workdays : base.workdays,
    workHours: given.work_hours || base.workHours,
    timezone: given.timezone || base.timezone,
    poolCapacity: clampQuickStartPoolCapacity(given.pool_capacity ?? base.poolCapacity, known.tier?.limit),
    seaGroupIds: given.sea_group_ids ?? [],
    companyBasicIds: given.company_basic_ids ?? [],
    emailSteps: email_steps.length
      ? email_steps.map((step, place) => completeStep(step, place, base.emailSteps))
      : base.emailSteps,
    sampleCount: Number(given.sample_count) || 0,
    ...(company && { company }),
    ...(sender && { sender }),
    ...(copy_policy && { copyPolicy: copy_policy }),
  };
}

/** What has become known since fills the gaps; once the user has written something, name and mailbox are theirs. */
export function fillGaps(
  draft: OutreachQuickStartDraft,
  known: QuickStartKnown,
  isCapacityTouched: boolean,
): OutreachQuickStartDraft {
  const poolCapacity = isCapacityTouched
    ? draft.poolCapacity
    : clampQuickStartPoolCapacity(draft.poolCapacity, known.tier?.limit);
  if (draft.targetProfileDescription.trim() || draft.signature.trim()) return { ...draft, poolCapacity };
  const usual = buildInitialDraft(known, draft.source);
  return {
    ...draft,
    poolCapacity,
    agentName: draft.agentName || usual.agentName,
    emailAccountId: draft.emailAccountId ?? usual.emailAccountId,
  };
}
