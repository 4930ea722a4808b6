import { useEffect } from 'react';
import { getReportPreviewTabLabel } from '@/reports/report-title';
import type { MessageFeed } from '../../window/model/message-feed';
import type { PanelAction } from './panel-state';
import type { ChatCardSidebarTab } from './tabs';

/** Renames the tabs of reports that were opened while being written, once their title is known. */
export function useReportNames(
  feed: MessageFeed,
  tabs: readonly ChatCardSidebarTab[],
  dispatch: (action: PanelAction) => void,
): void {
  useEffect(() => {
    const rename = () => {
      for (const tab of tabs) {
        if (tab.kind !== 'report' || tab.reportKey) continue;
        const message = feed.read().find(({ id }) => String(id) === String(tab.messageId));
        if (!message) continue;
        const label = message.report_name || getReportPreviewTabLabel(message);
        dispatch({ type: 'rename', key: tab.key, label });
      }
    };
    rename();
    return feed.subscribe(rename);
  }, [feed, tabs, dispatch]);
}
