import { useMemo } from 'react';
import { useAuthContext } from '@/core/auth';
import { useNavigationContext } from '@/navigation/navigation-context';
import type { ProspectTag } from '../data/tag';
import { scopeTags } from './scope';

/**
 * The tags that fit the prospects on show.
 * @param member whose they are; without one, whoever is chosen in the shell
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
