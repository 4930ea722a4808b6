import type { PoolTier } from '@/agents/calls/agents';
import { buildOutreachEmailDesignerPatch } from '../../model/authoring-mode';
import type { OutreachQuickStartPayload } from '../../model/quick-start';
import { normalizeOutreachTargeting } from '../../model/targeting';
import { clampQuickStartPoolCapacity, type OutreachQuickStartDraft } from './draft';

export interface DraftProblem {
  /** The form's name for the field. */
  field: 'name' | 'prospect.target_profile_description' | 'schedule.pool_capacity';
  text: string;
}

/** The first reason why the draft cannot be submitted; null if it can. */
export function findDraftProblem(
  { agentName, targetProfileDescription, poolCapacity }: OutreachQuickStartDraft,
  tier: PoolTier | null,
): DraftProblem | null {
  if (!agentName.trim()) return { field: 'name', text: '请填写助手名称' };
  if (!targetProfileDescription.trim())
    return { field: 'prospect.target_profile_description', text: '请填写触达目标画像' };
  const field = 'schedule.pool_capacity';
  if (poolCapacity === null || poolCapacity < 1) return { field, text: '请填写最大同时触达数' };
  if (tier && tier.limit > 0 && poolCapacity > tier.limit)
    return {
      field,
      text: `最大同时触达数不能超过当前会员等级${tier.label ? `（${tier.label}）` : ''}上限 ${tier.limit} 家`,
    };
  return null;
}

/** The service expects some settings twice: as fields of their own and in `prompt_slots`. */
export function buildQuickStartPayload(
  draft: OutreachQuickStartDraft,
  idempotency_key: string,
  tier: PoolTier | null,
): OutreachQuickStartPayload {
  const { signature, workdays, timezone, company = {}, sender = {}, copyPolicy = {} } = draft;
  const target_profile_description = draft.targetProfileDescription.trim();
  const sea_group_ids = draft.seaGroupIds;
  const execution = {
    execution_mode: draft.executionMode,
    workdays,
    work_hours: draft.workHours,
    timezone,
    pool_capacity: clampQuickStartPoolCapacity(draft.poolCapacity, tier?.limit),
    email_account_id: draft.emailAccountId,
  };
  return {
    idempotency_key,
    name: draft.agentName.trim(),
    avatar_url: draft.avatarUrl,
    target_profile_description,
    exclude_rules: draft.excludeRules.trim(),
    signature,
    ...execution,
    sea_group_ids,
    company_basic_ids: draft.companyBasicIds,
    email_steps: draft.emailSteps,
    prompt_slots: {
      company,
      sender,
      copy_policy: copyPolicy,
      prospect: {
        sea_group_ids,
        target_profile_description,
        // Only this mode uses the description.
        targeting: normalizeOutreachTargeting({ ...draft.targeting, mode: 'profile' }),
      },
      email: {
        signature,
        quote_previous: draft.quotePrevious,
        allow_images: draft.allowImages,
        email_designer: buildOutreachEmailDesignerPatch(draft.emailSteps, draft.authoringMode),
      },
      schedule: {
        enabled: true,
        channels: draft.channels,
        linkedin_account_id: draft.linkedinAccountId,
        ...execution,
      },
    },
  };
}
