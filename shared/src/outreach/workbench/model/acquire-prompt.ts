import { normalizeStringList } from '../../model/string-list';

/** The prompt for a chat that searches for new customers, when no target profile is known. */
export const OUTREACH_PROSPECT_EMPTY_ACQUIRE_PROMPT = '帮我挖掘潜在客户，行业和地区信息如下：';

export function buildWorkbenchAcquirePrompt(targetProfiles: readonly (string | null | undefined)[]): string {
  const profiles = normalizeStringList(targetProfiles);
  return profiles.length
    ? ['请帮我根据以下触达目标画像挖掘潜在客户并推荐建池：', ...profiles].join('\n')
    : OUTREACH_PROSPECT_EMPTY_ACQUIRE_PROMPT;
}
