import { useCallback, useEffect, useEffectEvent, useMemo, useRef } from 'react';
import { useReading } from '@/core/reading';
import { useCrossPlatformEvent } from '@/platform/events';
import type { ProspectCompany } from '@/prospects/data/company';
import { companiesById } from '@/prospects/store/by-id';
import { useCustomerContext } from '@/prospects/store/store';
import { fetchAudienceCompanies } from './results';
import { awaitingNewRun } from './run-state';
import type { Run } from './use-run';

const NONE: readonly ProspectCompany[] = [];

/** The companies of the bucket on show. Each bucket keeps its list while it is read anew. */
export function useResults(agentId: number, { state, total, runChatId, refreshWorkspace }: Run) {
  const { bucket, summary } = state;
  const currentListPending = bucket === 'current' && awaitingNewRun(state);
  // Another run has another list: the companies of the one before never stand in for it.
  const runId = bucket === 'current' ? (summary?.latest_run?.id ?? null) : null;
  const shown = useRef<unknown>(undefined);
  const { data, isLoading, failure, retry, change } = useReading(
    currentListPending ? null : ['audience results', agentId, bucket, runId],
    (signal) => fetchAudienceCompanies(agentId, bucket, signal, () => shown.current !== undefined),
  );
  useEffect(() => {
    shown.current = data;
  });

  // While companies arrive there is always a reason to read again: a reading under way is let finish first.
  const work = useRef({ isOn: false, isWanted: false });
  const reload = useCallback(async () => {
    const now = work.current;
    now.isWanted = true;
    if (now.isOn) return;
    now.isOn = true;
    while (now.isWanted) {
      now.isWanted = false;
      await retry();
    }
    now.isOn = false;
  }, [retry]);
  const compare = useEffectEvent(() => {
    const isBehind = data ? total !== data.total : failure !== null;
    if (total !== undefined && isBehind) void reload();
  });
  const isKnown = data !== undefined;
  useEffect(() => compare(), [total, isKnown]);
  useCrossPlatformEvent('chat:streamDone', (event) => {
    if (runChatId === null || String(event?.chatId) !== String(runChatId)) return;
    void reload();
    void refreshWorkspace();
  });

  const markRead = useCallback(
    ({ id }: ProspectCompany) =>
      change((found) => ({
        ...found,
        companies: found.companies.map((company) =>
          company.id === id && !company.is_read ? { ...company, is_read: true } : company,
        ),
      })),
    [change],
  );
  // What is changed of a company here or elsewhere stands in the store at once.
  const own = useCustomerContext((store) => store.companies);
  const companies = useMemo(() => {
    const known = companiesById(own);
    return data?.companies.map((company) => newer(company, known.get(company.id))) ?? NONE;
  }, [data, own]);
  return {
    companies,
    currentListPending,
    isLoading,
    failure,
    isPartial: data?.isPartial === true,
    isCut: data?.isCut === true,
    reload,
    markRead,
  };
}
export type Results = ReturnType<typeof useResults>;

const newer = (found: ProspectCompany, own: ProspectCompany | undefined): ProspectCompany =>
  own && (own.updated_at ?? '') >= (found.updated_at ?? '') ? own : found;
