import { useMemo } from 'react';
import type { ProspectTag } from '../../data/tag';
import { filterCompanyAssignableTags, sortTagsForDisplay } from '../../rules/tags';
import { useScopedProspectTags } from '../../rules/use-scoped-tags';
import { useAllTags } from '../use-all-tags';

interface OfferedTags {
  /** All of this owner's, saved filters too. */
  scoped: readonly ProspectTag[];
  /** Those that can stand on a company, in the order in which they are shown. */
  offered: readonly ProspectTag[];
}

/** The tags for companies of this owner. */
export function useOfferedTags(owner: string | null | undefined): OfferedTags {
  const scoped = useScopedProspectTags(useAllTags(), owner);
  return useMemo(
    () => ({ scoped, offered: sortTagsForDisplay(filterCompanyAssignableTags(scoped)) }),
    [scoped],
  );
}
