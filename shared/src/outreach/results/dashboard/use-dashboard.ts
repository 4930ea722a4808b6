import { useEffect, useEffectEvent, useState } from 'react';
import { toUserMessage } from '@/core/errors';
import { useReading } from '@/core/reading';
import { useToast } from '@/design/theme';
import { saveFileCrossPlatform, type Saved } from '@/platform/files';
import { useOnReturn } from '@/platform/use-on-return';
import {
  exportOutreachDashboardV2,
  getOutreachDashboardV2,
  NO_DASHBOARD,
  type OutreachDashboardExportFile,
} from '../../calls/results';
import { companyPages, DEFAULT_CHOICE, toAgentQuery, type DashboardChoice } from './query';

const SEARCH_WAIT_MS = 300;
export type ExportKind = 'emails' | 'companies' | 'sequence';

const saveExportFile = ({ content, mime, filename }: OutreachDashboardExportFile): Promise<Saved> =>
  saveFileCrossPlatform({ base64: content, mimeType: mime, filename });

/** Loads the figures for the selected assistants and filters. Keeps the previous data while loading. */
export function useDashboard(agentIds: readonly number[]) {
  const toast = useToast();
  const scope = agentIds.join();
  /** `exportError` is shown until the filters change. */
  const [state, setState] = useState({ scope, choice: DEFAULT_CHOICE, searchText: '', exportError: '' });
  let view = state;
  if (view.scope !== scope) {
    // Another assistant may have fewer pages of companies.
    view = { ...view, scope, choice: { ...view.choice, companyPage: 1 }, exportError: '' };
    setState(view);
  }
  const { choice, searchText, exportError } = view;
  const key = JSON.stringify([scope, choice]);
  const days = [choice.period, choice.start, choice.end].join();
  const { data, isLoading, failure, retry } = useReading(
    ['outreach', 'dashboard', key],
    async () => {
      const response = await getOutreachDashboardV2({ ...toAgentQuery(agentIds), ...choice });
      return response.error === undefined
        ? { ...response, data: { ...response.data, scope, days } }
        : response;
    },
    { discardOnClose: true, keepPreviousData: true },
  );
  useOnReturn(retry);
  const hasOtherScope = data !== undefined && data.scope !== scope;
  const lastPage = companyPages(data?.companies?.total ?? 0);
  if (data && !isLoading && !failure && choice.companyPage > lastPage)
    setState({ ...view, choice: { ...choice, companyPage: lastPage } });

  const choose = (change: Partial<DashboardChoice>) =>
    setState((now) => ({ ...now, choice: { ...now.choice, companyPage: 1, ...change }, exportError: '' }));
  const search = () => choose({ companyQ: searchText.trim() });
  const searchLater = useEffectEvent(search);
  useEffect(() => {
    if (searchText.trim() === choice.companyQ) return;
    const wait = setTimeout(() => searchLater(), SEARCH_WAIT_MS);
    return () => clearTimeout(wait);
  }, [searchText, choice.companyQ]);

  /** Shows all companies with this status and resets the other filters of the list. */
  const showCompanies = (companyStatus: string) => {
    setState((now) => ({ ...now, searchText: '' }));
    choose({ companyQ: '', country: '', companyStatus, sort: 'recent' });
  };

  const [isExporting, setExporting] = useState(false);
  const setExportError = (text: string) => setState((now) => ({ ...now, exportError: text }));
  const exportFile = async (kind: ExportKind) => {
    setExporting(true);
    setExportError('');
    const { period, start, end } = choice;
    const response = await exportOutreachDashboardV2({ ...toAgentQuery(agentIds), period, start, end }, kind);
    setExporting(false);
    if (response.error !== undefined)
      return setExportError(toUserMessage(response, { fallback: '导出失败' }).message);
    if (await saveExportFile(response.data)) toast.success('下载成功');
  };
  return {
    data,
    choice,
    choose,
    searchText,
    setSearchText: (text: string) => setState((now) => ({ ...now, searchText: text })),
    search,
    clear: () => showCompanies(''),
    showCompanies,
    isLoading,
    /** The data belongs to other assistants than selected. */
    hasOtherScope,
    /** The data belongs to other assistants or days, and the new data is loading. */
    isOutdated: isLoading && (hasOtherScope || data?.days !== days),
    /** Loading failed; the data does not match the filters. */
    hasFailed: failure !== null,
    error: exportError || (failure && toUserMessage(failure, { fallback: NO_DASHBOARD }).message),
    retry,
    isExporting,
    exportFile,
  };
}
export type DashboardState = ReturnType<typeof useDashboard>;
