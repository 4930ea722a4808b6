import { useMemo, useState } from 'react';
import { useAuthContext } from '@/core/auth';
import type { CompanyCardListProps } from '@/prospects/list/props';
import { usePickerQuery } from '@/prospects/pool/use-picker-query';
import { withoutColleagues } from '@/prospects/rules/scope';
import { useCustomerContext } from '@/prospects/store/store';
import { useActiveCompanies } from '@/prospects/store/use-company';
import {
  classifyProspectBackground,
  countProspectBackgrounds,
  type ProspectBackground,
} from '../rules/prospects';

export type Segment = ProspectBackground | 'all';

/** The user's prospects, filtered by search and by the state of their background check. */
export function useProspectPick(isOpen: boolean) {
  const userId = useAuthContext(({ authData }) => authData?.userId);
  const allCompanies = useActiveCompanies(isOpen);
  // A report on a colleague's company would be charged but not linked to it.
  const companies = useMemo(() => withoutColleagues(allCompanies, userId), [allCompanies, userId]);
  const clearSelection = useCustomerContext((state) => state.clearSelectedCompanies);
  const query = usePickerQuery(companies);
  const [segment, setSegment] = useState<Segment>('unchecked');
  const matches = query.companies;
  const counts = useMemo(() => countProspectBackgrounds(matches), [matches]);
  const visible = useMemo(
    () =>
      segment === 'all'
        ? matches
        : matches.filter((company) => classifyProspectBackground(company) === segment),
    [matches, segment],
  );
  const list: CompanyCardListProps = {
    ...query,
    companies: visible,
    listFilterKey: `${segment}|${query.listFilterKey}`,
  };
  return {
    list,
    segment,
    counts,
    selectProspectSegment(chosen: Segment) {
      setSegment(chosen);
      clearSelection();
    },
  };
}
