import { useEffect, useState } from 'react';
import { useAuthContext } from '@/core/auth';
import { emitCrossPlatformEvent } from '@/platform/events';
import type { OpenDetailOptions } from '../../card/props';
import type { ProspectCompany } from '../../data/company';
import type { RowSetting } from './CompanyRow';
import type { ListLayout } from '../layout';
import { NarrowRows } from './narrow-rows';
import type { CompanyCardListProps } from '../props';
import { selectionLimit } from '../selection/selection-rules';
import { useStableFunctions, useStableRecord } from '@/platform/stable';
import type { useLifecycle } from '../selection/use-lifecycle';

interface RowsState {
  layout: ListLayout;
  /** Of the list, in px. */
  width: number;
  /** Another one with each page, order and search. */
  place: object;
  isSelecting: boolean;
  askForOne: ReturnType<typeof useLifecycle>['askForOne'];
}

/**
 * How rows stood last in a list of each width. One that comes back begins alike: its place would be another one once
 * they have measured themselves.
 */
const narrowByWidth = new Map<number, boolean>();

/** All rows are arranged alike: narrow as soon as one of them has no room for its header. */
function useNarrowRows(companies: readonly ProspectCompany[], { width, place }: RowsState) {
  const [measured, setMeasured] = useState<boolean | null>(null);
  const [rows] = useState(() => new NarrowRows(setMeasured));
  const isNarrow = measured ?? narrowByWidth.get(width) ?? false;
  useEffect(() => {
    if (measured !== null) narrowByWidth.set(width, measured);
  }, [measured, width]);
  useEffect(() => rows.forgetAway(), [rows, width, place]);
  useEffect(() => rows.keepOnly(companies), [rows, companies]);
  return { rows, isNarrow };
}

/** One record for all rows, which stays the same while the list is drawn again for other reasons. */
export function useRowSetting(props: CompanyCardListProps, state: RowsState): RowSetting {
  const { askForOne } = state;
  const { onOpenDetail, onTrashCompanies, onRestoreCompanies } = props;
  const { rows, isNarrow } = useNarrowRows(props.companies, state);
  const deeds = useStableFunctions({
    onOpenDetail:
      onOpenDetail && !props.disableDetailOpen
        ? (company: ProspectCompany, options?: OpenDetailOptions) => {
            emitCrossPlatformEvent('navigation:detailSidebarOpen', {});
            onOpenDetail(company, options);
          }
        : undefined,
    onTrash: onTrashCompanies && ((company: ProspectCompany) => askForOne('trash', company)),
    onRestore: onRestoreCompanies && ((company: ProspectCompany) => askForOne('restore', company)),
    onCompanyOpened: props.onCompanyOpened,
    onCustomizeEmail: props.onCustomizeEmail,
    onOpenChatComposer: props.onOpenChatComposer,
    onQuoteFollowUp: props.onQuoteFollowUp,
    onOpenChatFactsTab: props.onOpenChatFactsTab,
    onOpenReportPreviewTab: props.onOpenReportPreviewTab,
  });
  return useStableRecord({
    ...deeds,
    dense: state.layout.isDense,
    shortViewport: state.layout.isShort,
    forceNarrowRow: isNarrow,
    inChatCard: props.inChatCard ?? false,
    openDetailOnPress: props.openDetailOnPress ?? false,
    followUpLabel: props.followUpLabel,
    selectedChatId: props.selectedChatId,
    isSelecting: state.isSelecting,
    isReadOnly: props.readOnly ?? false,
    isTrash: props.trashMode ?? false,
    limit: selectionLimit(props.maxSelection),
    userId: useAuthContext(({ authData }) => authData?.userId),
    narrowRows: rows,
  });
}
