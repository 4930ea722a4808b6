import { useCallback, useEffect, useState } from 'react';
import { useToast } from '@/design/theme';
import { useSharingContext } from '@/team/sharing-store';
import type { SidePanelControls } from '../slots';
import type { ChatWindowProps } from '../window-props';

/**
 * The prospects of a shared chat: whoever embeds the window may show them, the side panel does, and a narrow page,
 * which has no room for a panel, gets a sheet.
 */
export function useSharedProspects(props: ChatWindowProps, usesSheet: boolean, panel: SidePanelControls) {
  const { onOpenSharingProspects, onOpenSharingCompanyDetail } = props;
  const companies = useSharingContext((state) => state.sharingCompanies);
  const toast = useToast();
  const [sheet, setSheet] = useState<{ companyId: number | null } | null>(null);
  const count = companies.length;
  useEffect(() => {
    if (usesSheet && count > 0) setSheet({ companyId: null });
  }, [usesSheet, count]);

  const openSheet = useCallback(() => setSheet({ companyId: null }), []);
  const openCompany = useCallback(
    (companyId: number) => {
      const isShared = companies.some(({ id }) => String(id) === String(companyId));
      if (isShared) setSheet({ companyId });
      else toast.warning('未找到该公司，请稍后重试');
    },
    [companies, toast],
  );
  const toggleSheet = () => {
    if (sheet) setSheet(null);
    else if (count > 0) openSheet();
  };
  return {
    count,
    toggle: usesSheet ? toggleSheet : panel.toggleSharedProspects,
    openAll: usesSheet ? openSheet : onOpenSharingProspects,
    openCompany: usesSheet ? openCompany : onOpenSharingCompanyDetail,
    sheet: usesSheet ? { ...sheet, isOpen: sheet !== null, onClose: () => setSheet(null) } : null,
  };
}
