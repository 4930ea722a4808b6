import { useMemo, useState } from 'react';
import { useAuthContext } from '@/core/auth';
import type { CompanyCardListProps } from '@/prospects/list/props';
import { usePickerQuery } from '@/prospects/pool/use-picker-query';
import { withoutColleagues } from '@/prospects/rules/scope';
import { activeCompanies } from '@/prospects/store/by-id';
import { useCustomerContext } from '@/prospects/store/store';
import {
  classifyProspectBackground,
  countProspectBackgrounds,
  type ProspectBackground,
} from '../rules/prospects';

export type Segment = ProspectBackground | 'all';
const NOBODY: readonly never[] = [];

/** The user's companies by what is known of them, narrowed as the user wants. */
export function useProspectPick(isOpen: boolean) {
  const userId = useAuthContext(({ authData }) => authData?.userId);
  const known = useCustomerContext((state) => (isOpen ? activeCompanies(state.companies) : NOBODY));
  // A report on a colleague's company would be paid for and stand with nobody's.
  const companies = useMemo(() => withoutColleagues(known, userId), [known, userId]);
  const clearTicks = useCustomerContext((state) => state.clearSelectedCompanies);
  const query = usePickerQuery(companies);
  const [segment, setSegment] = useState<Segment>('unchecked');
  const found = query.companies;
  const counts = useMemo(() => countProspectBackgrounds(found), [found]);
  const shown = useMemo(
    () =>
      segment === 'all' ? found : found.filter((company) => classifyProspectBackground(company) === segment),
    [found, segment],
  );
  const list: CompanyCardListProps = {
    ...query,
    companies: shown,
    listFilterKey: `${segment}|${query.listFilterKey}`,
  };
  return {
    list,
    segment,
    counts,
    selectProspectSegment(chosen: Segment) {
      setSegment(chosen);
      clearTicks();
    },
  };
}
