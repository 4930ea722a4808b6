import { useMemo } from 'react';
import type { ProspectTag } from '../../data/tag';
import { filterCompanyAssignableTags, sortTagsForDisplay } from '../../rules/tags';
import { useScopedProspectTags } from '../../rules/use-scoped-tags';
import { useAllTags } from '../use-all-tags';

interface OfferedTags {
  /** All tags of the owner, including saved filters. */
  ownerTags: readonly ProspectTag[];
  /** Tags that can be assigned to companies, in display order. */
  offered: readonly ProspectTag[];
}

/** Returns the tags for companies of this owner. */
export function useOfferedTags(owner: string | null | undefined): OfferedTags {
  const ownerTags = useScopedProspectTags(useAllTags(), owner);
  return useMemo(
    () => ({ ownerTags, offered: sortTagsForDisplay(filterCompanyAssignableTags(ownerTags)) }),
    [ownerTags],
  );
}
