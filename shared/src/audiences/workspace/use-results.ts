import { useCallback, useEffect, useEffectEvent, useMemo, useRef } from 'react';
import { loadedData, useReading } from '@/core/reading';
import { useCrossPlatformEvent } from '@/platform/events';
import type { ProspectCompany } from '@/prospects/data/company';
import { companiesById } from '@/prospects/store/company-lists';
import { useCustomerContext } from '@/prospects/store/store';
import { fetchAudienceCompanies } from './results';
import { awaitingNewRun } from './run-state';
import type { Run } from './use-run';

const NO_COMPANIES: readonly ProspectCompany[] = [];

/** Loads the companies of the selected bucket. Each bucket keeps its list during a reload. */
export function useResults(agentId: number, { state, total, runChatId, refreshWorkspace }: Run) {
  const { bucket, summary } = state;
  // A run was started whose companies cannot be loaded yet, because the service still reports the previous run.
  const currentListPending = bucket === 'current' && awaitingNewRun(state);
  // Part of the key, so that the companies of the previous run are never shown for the current one.
  const runId = bucket === 'current' ? (summary?.latest_run?.id ?? null) : null;
  const hasVisibleList = useRef(false);
  const reading = useReading(
    currentListPending ? null : ['audience results', agentId, bucket, runId],
    (signal) => fetchAudienceCompanies(agentId, bucket, signal, () => hasVisibleList.current),
  );
  const { isLoading, failure, retry, change } = reading;
  const data = loadedData(reading);
  const isLoaded = data !== undefined;
  useEffect(() => {
    hasVisibleList.current = isLoaded;
  });

  // During a run, reloads are requested continuously; each waits for the previous one, and concurrent ones are merged.
  const reloads = useRef({ isActive: false, isRequested: false });
  const reload = useCallback(async () => {
    const current = reloads.current;
    current.isRequested = true;
    if (current.isActive) return;
    current.isActive = true;
    while (current.isRequested) {
      current.isRequested = false;
      await retry();
    }
    current.isActive = false;
  }, [retry]);
  const reloadIfOutdated = useEffectEvent(() => {
    const isOutdated = data ? total !== data.total : failure !== null;
    if (total !== undefined && isOutdated) void reload();
  });
  useEffect(() => reloadIfOutdated(), [total, isLoaded]);
  useCrossPlatformEvent('chat:streamDone', (event) => {
    if (runChatId === null || String(event?.chatId) !== String(runChatId)) return;
    void reload();
    void refreshWorkspace();
  });

  const markRead = useCallback(
    ({ id }: ProspectCompany) =>
      change((loaded) => ({
        ...loaded,
        companies: loaded.companies.map((company) =>
          company.id === id && !company.is_read ? { ...company, is_read: true } : company,
        ),
      })),
    [change],
  );
  // The store has changes to companies immediately, from this screen and others.
  const storeCompanies = useCustomerContext((store) => store.companies);
  const companies = useMemo(() => {
    const storedById = companiesById(storeCompanies);
    return data?.companies.map((company) => newer(company, storedById.get(company.id))) ?? NO_COMPANIES;
  }, [data, storeCompanies]);
  return {
    companies,
    currentListPending,
    isLoading,
    failure,
    isPartial: data?.isPartial === true,
    isTruncated: data?.isTruncated === true,
    reload,
    markRead,
  };
}
export type Results = ReturnType<typeof useResults>;

const newer = (loaded: ProspectCompany, stored: ProspectCompany | undefined): ProspectCompany =>
  stored && (stored.updated_at ?? '') >= (loaded.updated_at ?? '') ? stored : loaded;
