import { isSafeToRetry } from '@/core/http/read-before-action';
import { showGlobalErrorNotice, showGlobalToast } from '@/design/theme';
import { pause } from '@/platform/pause';
import { rememberSelection } from '@/platform/remember-selection';
import { activeCompanies } from '@/prospects/store/company-lists';
import { canSubmitByQueue, formatQueueHint } from '../rules/queue';
import type { BackgroundCheckCompanyInput, BackgroundCheckSheetRow } from '../types';
import { readStartedProspects, readSubmittedRows } from './started-elsewhere';
import type { CheckRequests, SliceContext } from './types';

export const ALREADY_SUBMITTED = '有些公司已经提交过了，请核对剩下的';
const CONFIRMATION_POLL_MS = 300;

const companyOfRow = (row: BackgroundCheckSheetRow): BackgroundCheckCompanyInput => ({
  company_name: row.company_name,
  ...(row.domain && { domain: row.domain }),
  ...(row.email && { email: row.email }),
  source_row: row.row_no,
  ...(row.extra && Object.keys(row.extra).length > 0 && { extra: row.extra }),
  ...(row.raw_row && { raw_row: row.raw_row }),
});

/** The ways to start checks. Each opens the confirmation, which `submission.ts` handles. */
export function createCheckRequests({ get, set, dependencies, isMounted }: SliceContext): CheckRequests {
  /** Returns whether the companies fit into the queue. Shows a notice if not. */
  const checkCapacity = (count: number): boolean => {
    const { queue } = get();
    if (!queue || canSubmitByQueue(count, queue)) return true;
    const isTooMany = count > queue.task_company_limit;
    showGlobalToast(
      isTooMany ? `单次最多 ${queue.task_company_limit} 家公司` : formatQueueHint(queue),
      'error',
    );
    return false;
  };

  return {
    async requestConfirmation(confirmation) {
      // A late response must not replace what the user is about to confirm.
      while ((get().confirmation || get().confirmSubmitting) && isMounted())
        await pause(CONFIRMATION_POLL_MS);
      if (isMounted()) set({ confirmation });
    },
    startChecks(companies, likelyHeadings) {
      // The same companies must not be confirmed twice after a double press.
      if (get().confirmation) return;
      if (!companies.length) return showGlobalToast('请先填写公司信息或选择潜客', 'error');
      if (checkCapacity(companies.length))
        set({ confirmation: { kind: 'typed', companies, likelyHeadings } });
    },
    includeHeadings() {
      const { confirmation } = get();
      if (confirmation?.kind !== 'typed') return;
      const companies = [...confirmation.likelyHeadings, ...confirmation.companies];
      if (checkCapacity(companies.length))
        set({ confirmation: { ...confirmation, companies, likelyHeadings: [] } });
    },
    async checkAgain(record, email) {
      const { company_name, domain, prospect_company_basic_id: id } = record;
      const company = {
        company_name,
        ...(domain && { domain }),
        ...(email && { email }),
        ...(id && { prospect_company_basic_id: id }),
      };
      if (checkCapacity(1))
        await get().requestConfirmation({ kind: 'repeated', companies: [company], failed: record });
    },
    async startProspectChecks() {
      const { companies, isCompanySelected, setSelectedCompanyIds } = dependencies.prospects.getState();
      const chosen = activeCompanies(companies).filter(({ id }) => isCompanySelected(id));
      if (!chosen.length) return showGlobalToast('请先填写公司信息或选择潜客', 'error');
      if (!checkCapacity(chosen.length)) return;
      // Companies already submitted elsewhere would be charged again.
      const ids = chosen.map(({ id }) => id);
      const started = await readStartedProspects(dependencies.prospects, ids);
      // The user has closed the dialog or left the page meanwhile, or is confirming other checks.
      const { view, confirmation } = get();
      if (view !== 'prospect' || confirmation || !isMounted()) return;
      if (started.error !== undefined)
        return showGlobalErrorNotice(started, { onRetry: get().startProspectChecks });
      if (started.data.size) {
        setSelectedCompanyIds(
          dependencies.prospects.getState().selectedCompanyIds.filter((id) => !started.data.has(id)),
        );
        return showGlobalToast(ALREADY_SUBMITTED, 'warning');
      }
      const stillChosen = chosen.filter(({ id }) => isCompanySelected(id));
      if (!stillChosen.length) return;
      set({
        confirmation: {
          kind: 'prospects',
          companies: stillChosen.map(({ id, display_name, domain, priority }) => ({
            company_name: display_name || domain || `潜客 ${id}`,
            ...(domain && { domain }),
            prospect_company_basic_id: id,
            match_level: priority?.toLowerCase() || null,
          })),
        },
      });
    },
    async startSheetChecks() {
      const id = get().sheet?.upload.upload_id;
      if (id === undefined) return showGlobalToast('请先上传表格', 'error');
      const readChosen = rememberSelection(() => [...(get().sheet?.selected ?? [])]);
      // Rows already submitted by another window or device would be charged again.
      const submitted = await readSubmittedRows(id);
      // The user has opened another table meanwhile, closed the dialog for files ("card"), left the page, or is confirming other
      // checks.
      const { sheet, view, confirmation } = get();
      if (sheet?.upload.upload_id !== id || view !== 'card' || confirmation || !isMounted()) return;
      if (submitted.error !== undefined)
        // An expired table must be uploaded again.
        return showGlobalErrorNotice(
          submitted,
          isSafeToRetry(submitted) ? { onRetry: get().startSheetChecks } : {},
        );
      const rows = sheet.rows.filter(({ row_no }) => !submitted.data.has(row_no));
      if (rows.length < sheet.rows.length) {
        const selected = new Set([...sheet.selected].filter((row) => !submitted.data.has(row)));
        set({ sheet: rows.length ? { ...sheet, rows, selected } : null });
        showGlobalToast(ALREADY_SUBMITTED, 'warning');
        return;
      }
      const chosen = new Set(readChosen());
      const companies = sheet.rows.filter(({ row_no }) => chosen.has(row_no)).map(companyOfRow);
      if (!companies.length) return showGlobalToast('请至少选择一家公司', 'error');
      if (checkCapacity(companies.length)) set({ confirmation: { kind: 'sheet', companies, uploadId: id } });
    },
  };
}
