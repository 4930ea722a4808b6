import { showGlobalErrorNotice, showGlobalToast } from '@/design/theme';
import { activeCompanies } from '@/prospects/store/by-id';
import { canSubmitByQueue, formatQueueHint } from '../rules/queue';
import type { BackgroundCheckCompanyInput, BackgroundCheckSheetRow } from '../types';
import { readBegunProspects, readSubmittedRows } from './begun-elsewhere';
import type { Asking, Part } from './types';

export const ALREADY_SUBMITTED = '有些公司已经提交过了，请核对剩下的';

const companyOfRow = (row: BackgroundCheckSheetRow): BackgroundCheckCompanyInput => ({
  company_name: row.company_name,
  ...(row.domain && { domain: row.domain }),
  ...(row.email && { email: row.email }),
  source_row: row.row_no,
  ...(row.extra && Object.keys(row.extra).length > 0 && { extra: row.extra }),
  ...(row.raw_row && { raw_row: row.raw_row }),
});

/** The ways to have companies checked. Each ends in a question about the costs, which `submission.ts` carries out. */
export function createAsking({ get, set, around }: Part): Asking {
  const fits = (count: number): boolean => {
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
    ask(confirmation) {
      // An answer that arrives late must not change what "确认并开始" is about to start.
      if (!get().confirmation) set({ confirmation });
    },
    startChecks(companies) {
      if (!companies.length) return showGlobalToast('请先填写公司信息或选择潜客', 'error');
      if (fits(companies.length)) get().ask({ source: 'info', companies });
    },
    checkAgain({ company_name, domain, prospect_company_basic_id: id }, email) {
      const company = {
        company_name,
        ...(domain && { domain }),
        ...(email && { email }),
        ...(id && { prospect_company_basic_id: id }),
      };
      if (fits(1)) get().ask({ source: 'info', companies: [company], isAgain: true });
    },
    async startProspectChecks() {
      const { companies, selectedCompanyIds, setSelectedCompanyIds } = around.prospects.getState();
      const ticked = new Set(selectedCompanyIds);
      const chosen = activeCompanies(companies).filter(({ id }) => ticked.has(id));
      if (!chosen.length) return showGlobalToast('请先填写公司信息或选择潜客', 'error');
      if (!fits(chosen.length)) return;
      // They would be paid for again.
      const ids = chosen.map(({ id }) => id);
      const taken = await readBegunProspects(around.prospects, ids);
      const { view, confirmation } = get();
      if (view !== 'prospect' || confirmation) return;
      if (taken.error !== undefined)
        return showGlobalErrorNotice(taken, { onRetry: get().startProspectChecks });
      if (taken.data.size) {
        setSelectedCompanyIds(
          around.prospects.getState().selectedCompanyIds.filter((id) => !taken.data.has(id)),
        );
        return showGlobalToast(ALREADY_SUBMITTED, 'warning');
      }
      get().ask({
        source: 'prospect',
        companies: chosen.map(({ id, display_name, domain, priority }) => ({
          company_name: display_name || domain || `潜客 ${id}`,
          ...(domain && { domain }),
          prospect_company_basic_id: id,
          match_level: priority?.toLowerCase() || null,
        })),
      });
    },
    async startSheetChecks() {
      const id = get().sheet?.upload.upload_id;
      if (id === undefined) return showGlobalToast('请先上传表格', 'error');
      // Another window or a phone may have handed in some of these rows: they would be checked, and paid for, again.
      const submitted = await readSubmittedRows(id);
      const { sheet, view, confirmation } = get();
      if (sheet?.upload.upload_id !== id || view !== 'card' || confirmation) return;
      if (submitted.error !== undefined)
        return showGlobalErrorNotice(submitted, { onRetry: get().startSheetChecks });
      const rows = sheet.rows.filter(({ row_no }) => !submitted.data.has(row_no));
      if (rows.length < sheet.rows.length) {
        const selected = new Set([...sheet.selected].filter((row) => !submitted.data.has(row)));
        set({ sheet: rows.length ? { ...sheet, rows, selected } : null });
        showGlobalToast(ALREADY_SUBMITTED, 'warning');
        return;
      }
      const companies = sheet.rows.filter(({ row_no }) => sheet.selected.has(row_no)).map(companyOfRow);
      if (!companies.length) return showGlobalToast('请至少选择一家公司', 'error');
      if (fits(companies.length)) get().ask({ source: 'sheet', companies, uploadId: sheet.upload.upload_id });
    },
  };
}
