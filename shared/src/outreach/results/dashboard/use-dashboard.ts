import { useEffect, useEffectEvent, useState } from 'react';
import { toUserMessage } from '@/core/errors';
import { loadedData, useReading } from '@/core/reading';
import { useToast } from '@/design/theme';
import { saveFileCrossPlatform, type Saved } from '@/platform/files';
import { useOnReturn } from '@/platform/use-on-return';
import {
  exportOutreachDashboardV2,
  getOutreachDashboardV2,
  NO_DASHBOARD,
  type OutreachDashboardExportFile,
} from '../../calls/results';
import { companyPages, DEFAULT_FILTER, toAgentQuery, type DashboardFilter } from './query';

const SEARCH_WAIT_MS = 300;
export type ExportKind = 'emails' | 'companies' | 'sequence';

const saveExportFile = ({ content, mime, filename }: OutreachDashboardExportFile): Promise<Saved> =>
  saveFileCrossPlatform({ base64: content, mimeType: mime, filename });

/** Loads the figures for the selected assistants and filters. Keeps the previous data while loading. */
export function useDashboard(agentIds: readonly number[]) {
  const toast = useToast();
  const agentsKey = agentIds.join();
  /** `exportError` is shown until the filters change. */
  const [state, setState] = useState({ agentsKey, filter: DEFAULT_FILTER, searchText: '', exportError: '' });
  let view = state;
  if (view.agentsKey !== agentsKey) {
    // Another assistant may have fewer pages of companies.
    view = { ...view, agentsKey, filter: { ...view.filter, companyPage: 1 }, exportError: '' };
    setState(view);
  }
  const { filter, searchText, exportError } = view;
  const key = JSON.stringify([agentsKey, filter]);
  const periodKey = [filter.period, filter.start, filter.end].join();
  const reading = useReading(
    ['outreach', 'dashboard', key],
    async () => {
      const response = await getOutreachDashboardV2({ ...toAgentQuery(agentIds), ...filter });
      return response.error === undefined
        ? { ...response, data: { ...response.data, agentsKey, periodKey } }
        : response;
    },
    { discardOnClose: true, keepPreviousData: true },
  );
  const { isLoading, failure, retry } = reading;
  const data = loadedData(reading);
  useOnReturn(retry);
  const hasOtherAgents = data !== undefined && data.agentsKey !== agentsKey;
  const lastPage = companyPages(data?.companies?.total ?? 0);
  if (data && !isLoading && !failure && filter.companyPage > lastPage)
    setState({ ...view, filter: { ...filter, companyPage: lastPage } });

  /** Returns to the first page of companies unless `change` contains a page. */
  const changeFilter = (change: Partial<DashboardFilter>) =>
    setState((current) => ({
      ...current,
      filter: { ...current.filter, companyPage: 1, ...change },
      exportError: '',
    }));
  const search = () => changeFilter({ companyQ: searchText.trim() });
  const searchAfterDelay = useEffectEvent(search);
  useEffect(() => {
    if (searchText.trim() === filter.companyQ) return;
    const wait = setTimeout(() => searchAfterDelay(), SEARCH_WAIT_MS);
    return () => clearTimeout(wait);
  }, [searchText, filter.companyQ]);

  /** Shows all companies with this status and resets the other filters of the list. */
  const showCompanies = (companyStatus: string) => {
    setState((current) => ({ ...current, searchText: '' }));
    changeFilter({ companyQ: '', country: '', companyStatus, sort: 'recent' });
  };

  const [isExporting, setExporting] = useState(false);
  const setExportError = (text: string) => setState((current) => ({ ...current, exportError: text }));
  const exportFile = async (kind: ExportKind) => {
    setExporting(true);
    setExportError('');
    const { period, start, end } = filter;
    const response = await exportOutreachDashboardV2({ ...toAgentQuery(agentIds), period, start, end }, kind);
    setExporting(false);
    if (response.error !== undefined)
      return setExportError(toUserMessage(response, { fallback: '导出失败' }).message);
    if (await saveExportFile(response.data)) toast.success('下载成功');
  };
  return {
    data,
    /** Missing after a failure if the data belongs to other assistants: it would look like that of the selected ones. */
    figures: hasOtherAgents && failure ? undefined : data,
    filter,
    changeFilter,
    searchText,
    setSearchText: (text: string) => setState((current) => ({ ...current, searchText: text })),
    search,
    clear: () => showCompanies(''),
    showCompanies,
    isLoading,
    /** The data belongs to other assistants or days, and the new data is loading. */
    isOutdated: isLoading && (hasOtherAgents || data?.periodKey !== periodKey),
    /** Loading failed; the data does not match the filters. */
    hasFailed: failure !== null,
    error: exportError || (failure && toUserMessage(failure, { fallback: NO_DASHBOARD }).message),
    retry,
    isExporting,
    exportFile,
  };
}
export type DashboardState = ReturnType<typeof useDashboard>;
