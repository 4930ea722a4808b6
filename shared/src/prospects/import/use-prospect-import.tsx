import { useState, type ReactNode } from 'react';
import { showGlobalToast } from '@/design/theme';
import { emitCrossPlatformEvent } from '@/platform/events';
import type { ProspectImportCommitResult } from '../data/import-job';
import { useIsOwnScope } from '../rules/use-is-own-scope';
import { ProspectImportModal } from '../shared-parts';
import { useCustomerStore } from '../store/store';

interface ProspectImport {
  /** Undefined while another member's companies are visible. */
  openImport: (() => void) | undefined;
  importDialog: ReactNode;
}

/** The import dialog for a page with the main list, which is refreshed afterwards. */
export function useProspectImport(): ProspectImport {
  const store = useCustomerStore();
  const isAllowed = useIsOwnScope();
  const [isOpen, setOpen] = useState(false);

  const refresh = async () => {
    await store.getState().refreshCompanies();
    // The handler of this event retries.
    if (store.getState().companiesFailed) emitCrossPlatformEvent('customer:refreshCompanies');
  };
  const showResult = ({ created = 0, filled = 0, skipped = 0 }: ProspectImportCommitResult) => {
    if (created + filled <= 0) return showGlobalToast('本次没有新增或补全潜客');
    void refresh();
    showGlobalToast(
      `已新增 ${created} 家、补全 ${filled} 家、跳过 ${skipped} 家；如列表未展示，请调整当前筛选`,
      'success',
    );
  };
  return {
    openImport: isAllowed ? () => setOpen(true) : undefined,
    importDialog:
      isOpen && isAllowed ? (
        <ProspectImportModal onClose={() => setOpen(false)} onImported={showResult} />
      ) : null,
  };
}
