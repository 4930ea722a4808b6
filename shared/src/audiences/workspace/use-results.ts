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
  // An incomplete list must not replace a visible one.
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

  const reload = useMergedReloads(retry);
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
  return {
    companies: useNewestCompanies(data?.companies ?? NO_COMPANIES),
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

/** Loads one after the other: reloads requested during a load, as happens continuously in a run, share the next one. */
function useMergedReloads(load: () => Promise<unknown>): () => Promise<void> {
  const reloads = useRef({ isActive: false, isRequested: false });
  return useCallback(async () => {
    const current = reloads.current;
    current.isRequested = true;
    if (current.isActive) return;
    current.isActive = true;
    while (current.isRequested) {
      current.isRequested = false;
      await load();
    }
    current.isActive = false;
  }, [load]);
}

/** Uses the store's records, which include changes from all screens at once, unless the loaded ones are newer. */
function useNewestCompanies(loaded: readonly ProspectCompany[]): readonly ProspectCompany[] {
  const storeCompanies = useCustomerContext((store) => store.companies);
  return useMemo(() => {
    const storedById = companiesById(storeCompanies);
    return loaded.map((company) => {
      const stored = storedById.get(company.id);
      return stored && (stored.updated_at ?? '') >= (company.updated_at ?? '') ? stored : company;
    });
  }, [loaded, storeCompanies]);
}
