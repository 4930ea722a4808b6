import { useMemo } from 'react';
import { useAuthContext } from '@/core/auth';
import { useNavigationContext } from '@/navigation/navigation-context';
import type { ProspectTag } from '../data/tag';
import { scopeTags } from './scope';

/**
 * Returns the tags that apply to the visible prospects.
 * @param member their owner; by default the member that an administrator has selected for all screens
 */
export function useScopedProspectTags(
  tags: readonly ProspectTag[],
  member?: string | null,
): readonly ProspectTag[] {
  const userId = useAuthContext(({ authData }) => authData?.userId);
  const userInfo = useNavigationContext((state) => state.userInfo);
  const selectedMember = useNavigationContext((state) => state.selectedOrgMemberUserId);
  return useMemo(
    () => scopeTags(tags, { member, selectedMember, userId, userInfo }),
    [tags, member, selectedMember, userId, userInfo],
  );
}
