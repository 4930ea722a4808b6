import { useEffect, useState, type ReactNode } from 'react';
import { loadedData, useReading } from '@/core/reading';
import { LoadFailure, LoadingComponent } from '@/design/controls/loading';
import { showGlobalErrorNotice } from '@/design/theme';
import { useOnReturn } from '@/platform/use-on-return';
import type { ProspectCompany } from '../data/company';
import { fetchAllProspectCompanies } from '../data/pages';

const NONE: readonly ProspectCompany[] = [];

/** The companies in the recycle bin, loaded each time it is opened. */
export function useRecycleBin() {
  const [isOpen, setIsOpen] = useState(false);
  const reading = useReading(
    isOpen ? ['recycle-bin'] : null,
    (signal) =>
      fetchAllProspectCompanies({ lifecycle: 'trash', sort_order: 'desc' }, { signal, pageSize: 200 }),
    { discardOnClose: true },
  );
  const { isLoading, failure, retry, change } = reading;
  const data = loadedData(reading);
  // Another device may have restored some.
  useOnReturn(retry);
  useEffect(() => {
    if (failure) showGlobalErrorNotice(failure, { fallback: '加载回收站失败' });
  }, [failure]);

  let placeholder: ReactNode;
  if (isLoading) placeholder = <LoadingComponent isModal={false} displayText="潜客加载中..." />;
  else if (reading.state === 'failed')
    placeholder = <LoadFailure fills text="回收站加载失败" onRetry={retry} />;
  return {
    isOpen,
    setIsOpen,
    companies: data ?? NONE,
    /** Replaces the empty list while loading or after a failure. */
    placeholder,
    onRestored: (restored: ReadonlySet<number>) =>
      change((companies) => companies.filter(({ id }) => !restored.has(id))),
  };
}
