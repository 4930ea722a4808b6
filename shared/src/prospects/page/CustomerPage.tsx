import { useDeferredValue, useEffect, useMemo, useState } from 'react';
import { GeneralSideSheet } from '@/design/controls/sheet';
import { emitCrossPlatformEvent } from '@/platform/events';
import type { ProspectCompany } from '../data/company';
import { CUSTOMER_REFRESH_COMPANIES_EVENT } from '../events';
import { applyProspectTextSearch } from '../filter/search';
import { useProspectImport } from '../import/use-prospect-import';
import { subscribeProspectGroupCountsChanged } from '../rules/group-counts';
import { CompanyBasicDetail, CompanyCardList } from '../slots';
import { useCustomerContext } from '../store/store';

/** All companies that were found for the user. */
export default function CustomerPage() {
  const companies = useCustomerContext((state) => state.companies);
  const [search, setSearch] = useState('');
  const { openImport, importDialog } = useProspectImport();
  const [open, setOpen] = useState<ProspectCompany | null>(null);
  const [isOpen, setIsOpen] = useState(false);
  // Joining a group or a pool may end another membership.
  useEffect(
    () =>
      subscribeProspectGroupCountsChanged(() =>
        emitCrossPlatformEvent(CUSTOMER_REFRESH_COMPANIES_EVENT, undefined),
      ),
    [],
  );
  const [all, wanted] = [useDeferredValue(companies), useDeferredValue(search)];
  const shown = useMemo(
    () =>
      applyProspectTextSearch(
        all.filter(({ is_deleted }) => !is_deleted),
        wanted,
      ),
    [all, wanted],
  );
  return (
    <section aria-label="潜客管理" style={{ height: '100%', background: 'var(--c-bg-15)' }}>
      <CompanyCardList
        transparentSurface
        companies={shown}
        searchQuery={search}
        onSearchQueryChange={setSearch}
        onOpenImport={openImport}
        onOpenDetail={(company) => {
          setOpen(company);
          setIsOpen(true);
        }}
      />
      {importDialog}
      <GeneralSideSheet visible={isOpen} onClose={() => setIsOpen(false)} accessibilityLabel="潜客资料">
        {open ? <CompanyBasicDetail key={open.id} company={open} /> : null}
      </GeneralSideSheet>
    </section>
  );
}
