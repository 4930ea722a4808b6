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
import { companyPages, FIRST_CHOICE, scopeOf, type DashboardChoice } from './query';

const SEARCH_WAIT_MS = 300;
export type ExportKind = 'emails' | 'companies' | 'sequence';

const saveExportFile = ({ content, mime, filename }: OutreachDashboardExportFile): Promise<Saved> =>
  saveFileCrossPlatform({ base64: content, mimeType: mime, filename });

/** The figures of the chosen assistants, days and companies. What is known stays while others are on their way. */
export function useDashboard(agentIds: readonly number[]) {
  const toast = useToast();
  const scope = agentIds.join();
  /** `exportError` stands over the figures until others are asked for. */
  const [state, setState] = useState({ scope, choice: FIRST_CHOICE, typed: '', exportError: '' });
  let view = state;
  if (view.scope !== scope) {
    // Another assistant has other companies, and fewer pages of them.
    view = { ...view, scope, choice: { ...view.choice, companyPage: 1 }, exportError: '' };
    setState(view);
  }
  const { choice, typed, exportError } = view;
  const key = JSON.stringify([scope, choice]);
  const days = [choice.period, choice.start, choice.end].join();
  const { data, isLoading, failure, retry } = useReading(
    ['outreach', 'dashboard', key],
    async () => {
      const response = await getOutreachDashboardV2({ ...scopeOf(agentIds), ...choice });
      return response.error === undefined
        ? { ...response, data: { ...response.data, scope, days } }
        : response;
    },
    { discardOnClose: true, keepPreviousData: true },
  );
  useOnReturn(retry);
  const isOfOthers = data !== undefined && data.scope !== scope;
  const lastPage = companyPages(data?.companies?.total ?? 0);
  if (data && !isLoading && !failure && choice.companyPage > lastPage)
    setState({ ...view, choice: { ...choice, companyPage: lastPage } });

  const choose = (change: Partial<DashboardChoice>) =>
    setState((now) => ({ ...now, choice: { ...now.choice, companyPage: 1, ...change }, exportError: '' }));
  const search = () => choose({ companyQ: typed.trim() });
  const searchLater = useEffectEvent(search);
  useEffect(() => {
    if (typed.trim() === choice.companyQ) return;
    const wait = setTimeout(() => searchLater(), SEARCH_WAIT_MS);
    return () => clearTimeout(wait);
  }, [typed, choice.companyQ]);

  /** All companies in this state, whatever the list was narrowed to before. */
  const showCompanies = (companyStatus: string) => {
    setState((now) => ({ ...now, typed: '' }));
    choose({ companyQ: '', country: '', companyStatus, sort: 'recent' });
  };

  const [isExporting, setExporting] = useState(false);
  const setExportError = (text: string) => setState((now) => ({ ...now, exportError: text }));
  const exportFile = async (kind: ExportKind) => {
    setExporting(true);
    setExportError('');
    const { period, start, end } = choice;
    const response = await exportOutreachDashboardV2({ ...scopeOf(agentIds), period, start, end }, kind);
    setExporting(false);
    if (response.error !== undefined)
      return setExportError(toUserMessage(response, { fallback: '导出失败' }).message);
    if (await saveExportFile(response.data)) toast.success('下载成功');
  };
  return {
    data,
    choice,
    choose,
    typed,
    setTyped: (text: string) => setState((now) => ({ ...now, typed: text })),
    search,
    clear: () => showCompanies(''),
    showCompanies,
    isLoading,
    /** The figures that are known are those of other assistants. */
    isOfOthers,
    /** They are about to give way to those of other assistants or days. */
    isLeaving: isLoading && (isOfOthers || data?.days !== days),
    /** The figures in view are older than the choice. */
    hasFailed: failure !== null,
    error: exportError || (failure && toUserMessage(failure, { fallback: NO_DASHBOARD }).message),
    retry,
    isExporting,
    exportFile,
  };
}
export type DashboardState = ReturnType<typeof useDashboard>;
