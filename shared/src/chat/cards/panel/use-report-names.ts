import { useEffect } from 'react';
import { useFeed, type MessageFeed } from '../../window/model/message-feed';
import type { PanelAction } from './panel-state';
import type { ChatCardSidebarTab } from './panel-tab';
import { getReportPreviewTabLabel } from '@/reports/report-title';

/** Renames the tabs of reports that were opened before their first line was written. */
export function useReportNames(
  feed: MessageFeed,
  tabs: readonly ChatCardSidebarTab[],
  dispatch: (action: PanelAction) => void,
): void {
  const unnamed = tabs.filter((tab) => tab.kind === 'report' && !tab.reportKey);
  const names = useFeed(feed, (messages) =>
    unnamed
      .map((tab) => {
        const id = tab.kind === 'report' ? String(tab.messageId) : '';
        const message = messages.find((candidate) => String(candidate.id) === id);
        return message ? message.report_name || getReportPreviewTabLabel(message) : tab.label;
      })
      .join('\n'),
  );
  const keys = unnamed.map(({ key }) => key).join('\n');
  useEffect(() => {
    if (!keys) return;
    const labels = names.split('\n');
    keys.split('\n').forEach((key, index) => dispatch({ type: 'rename', key, label: labels[index] ?? '' }));
  }, [keys, names, dispatch]);
}
