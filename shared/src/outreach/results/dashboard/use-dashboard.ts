import { useEffect, useEffectEvent, useState } from 'react';
import { toUserMessage } from '@/core/errors';
import { loadedData, useReading } from '@/core/reading';
import { useToast } from '@/design/theme';
import { saveFileCrossPlatform } from '@/platform/files';
import { useOnReturn } from '@/platform/use-on-return';
import { exportOutreachDashboardV2, getOutreachDashboardV2, NO_DASHBOARD } from '../../calls/results';
import { companyPages, DEFAULT_FILTER, toAgentQuery, type DashboardFilter } from './query';

const SEARCH_WAIT_MS = 300;
export type ExportKind = 'emails' | 'companies' | 'sequence';

/** Loads the figures for the selected assistants and filters. Keeps the previous data while loading. */
export function useDashboard(agentIds: readonly number[]) {
  const [filter, setFilter] = useState(DEFAULT_FILTER);
  const [searchText, setSearchText] = useState('');
  const { isExporting, exportFile, exportError, clearExportError } = useExport(agentIds, filter);

  /** Returns to the first page of companies unless `change` contains a page. */
  const changeFilter = (change: Partial<DashboardFilter>) => {
    setFilter((current) => ({ ...current, companyPage: 1, ...change }));
    clearExportError();
  };
  const agentsKey = agentIds.join();
  const [previousAgentsKey, setPreviousAgentsKey] = useState(agentsKey);
  if (previousAgentsKey !== agentsKey) {
    setPreviousAgentsKey(agentsKey);
    // Another assistant may have fewer pages of companies.
    changeFilter({ companyPage: 1 });
  }

  const periodKey = [filter.period, filter.start, filter.end].join();
  const reading = useReading(
    ['outreach', 'dashboard', JSON.stringify([agentsKey, filter])],
    async () => {
      const response = await getOutreachDashboardV2({ ...toAgentQuery(agentIds), ...filter });
      if (response.error !== undefined) return response;
      // Tells what the data belongs to, since it stays visible while other data loads.
      return { ...response, data: { ...response.data, agentsKey, periodKey } };
    },
    { discardOnClose: true, keepPreviousData: true },
  );
  const { isLoading, failure, retry } = reading;
  const data = loadedData(reading);
  useOnReturn(retry);
  const isOfOtherAgents = data !== undefined && data.agentsKey !== agentsKey;
  // Companies may have left the list since the page was opened.
  const lastPage = companyPages(data?.companies?.total ?? 0);
  if (data && !isLoading && !failure && filter.companyPage > lastPage)
    setFilter((current) => ({ ...current, companyPage: Math.min(current.companyPage, lastPage) }));

  const search = () => changeFilter({ companyQ: searchText.trim() });
  const searchAfterDelay = useEffectEvent(search);
  useEffect(() => {
    if (searchText.trim() === filter.companyQ) return;
    const wait = setTimeout(() => searchAfterDelay(), SEARCH_WAIT_MS);
    return () => clearTimeout(wait);
  }, [searchText, filter.companyQ]);

  /** Shows all companies with this status and resets the other filters of the list. */
  const showCompanies = (companyStatus: string) => {
    setSearchText('');
    changeFilter({ companyQ: '', country: '', companyStatus, sort: 'recent' });
  };

  return {
    agents: data?.agents,
    period: data?.period,
    /** Missing after a failure if the data belongs to other assistants: it would look like that of the selected ones. */
    figures: isOfOtherAgents && failure ? undefined : data,
    filter,
    changeFilter,
    searchText,
    setSearchText,
    search,
    clear: () => showCompanies(''),
    showCompanies,
    isLoading,
    /** The data belongs to other assistants or days, and the new data is loading. */
    isOutdated: isLoading && (isOfOtherAgents || data?.periodKey !== periodKey),
    /** The last load failed: the data may be outdated or belong to other filters. */
    hasFailed: failure !== null,
    error: exportError || (failure && toUserMessage(failure, { fallback: NO_DASHBOARD }).message),
    retry,
    isExporting,
    exportFile,
  };
}
export type DashboardState = ReturnType<typeof useDashboard>;

/**
 * Saves mails or figures of the selected assistants and days as a file. The error stays until the next export or change of a filter.
 */
function useExport(agentIds: readonly number[], { period, start, end }: DashboardFilter) {
  const toast = useToast();
  const [isExporting, setExporting] = useState(false);
  const [exportError, setExportError] = useState('');
  const exportFile = async (kind: ExportKind) => {
    setExporting(true);
    setExportError('');
    const response = await exportOutreachDashboardV2({ ...toAgentQuery(agentIds), period, start, end }, kind);
    setExporting(false);
    if (response.error !== undefined)
      return setExportError(toUserMessage(response, { fallback: '导出失败' }).message);
    const { content, mime, filename } = response.data;
    if (await saveFileCrossPlatform({ base64: content, mimeType: mime, filename })) toast.success('下载成功');
  };
  return { isExporting, exportFile, exportError, clearExportError: () => setExportError('') };
}
