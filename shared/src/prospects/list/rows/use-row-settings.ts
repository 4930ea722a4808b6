import { useEffect, useState } from 'react';
import { useAuthContext } from '@/core/auth';
import { emitCrossPlatformEvent } from '@/platform/events';
import type { OpenDetailOptions } from '../../card/props';
import type { ProspectCompany } from '../../data/company';
import type { RowSettings } from './CompanyRow';
import type { ListLayout } from '../layout';
import { NarrowRows } from './narrow-rows';
import type { CompanyCardListProps } from '../props';
import { selectionLimit } from '../selection/selection-rules';
import { useStableFunctions, useStableRecord } from '@/platform/stable';
import type { useLifecycleConfirmation } from '../selection/use-lifecycle-confirmation';

interface RowsState {
  layout: ListLayout;
  /** Width of the list in px. */
  width: number;
  /** A new object for each page, order and search. */
  position: object;
  isSelecting: boolean;
  confirmOne: ReturnType<typeof useLifecycleConfirmation>['confirmOne'];
}

/**
 * The last layout by list width. A list that opens again starts with it, because its scroll position would change if
 * the layout changed after measuring.
 */
const narrowByWidth = new Map<number, boolean>();

/** All rows have the same layout: narrow as soon as one header does not fit. */
function useNarrowRows(companies: readonly ProspectCompany[], { width, position }: RowsState) {
  const [measured, setMeasured] = useState<boolean | null>(null);
  const [rows] = useState(() => new NarrowRows(setMeasured));
  const isNarrow = measured ?? narrowByWidth.get(width) ?? false;
  useEffect(() => {
    if (measured !== null) narrowByWidth.set(width, measured);
  }, [measured, width]);
  useEffect(() => rows.forgetUnmounted(), [rows, width, position]);
  useEffect(() => rows.keepOnly(companies), [rows, companies]);
  return { rows, isNarrow };
}

/** Returns the settings for all rows, the same object until one of them changes. */
export function useRowSettings(props: CompanyCardListProps, state: RowsState): RowSettings {
  const { confirmOne } = state;
  const { onOpenDetail, onTrashCompanies, onRestoreCompanies } = props;
  const { rows, isNarrow } = useNarrowRows(props.companies, state);
  const callbacks = useStableFunctions({
    onTrash: onTrashCompanies && ((company: ProspectCompany) => confirmOne('trash', company)),
    onRestore: onRestoreCompanies && ((company: ProspectCompany) => confirmOne('restore', company)),
    onOpenAnalysisTab: props.onOpenAnalysisTab,
    onOpenReportPreviewTab: props.onOpenReportPreviewTab,
  });
  const cardCallbacks = useStableFunctions({
    onOpenDetail:
      onOpenDetail && !props.disableDetailOpen
        ? (company: ProspectCompany, options?: OpenDetailOptions) => {
            emitCrossPlatformEvent('navigation:detailSidebarOpen', {});
            onOpenDetail(company, options);
          }
        : undefined,
    onCompanyOpened: props.onCompanyOpened,
    onOpenChatComposer: props.onOpenChatComposer,
    onQuoteFollowUp: props.onQuoteFollowUp,
    onCustomizeEmail: props.onCustomizeEmail,
  });
  const card = useStableRecord({
    ...cardCallbacks,
    dense: state.layout.isDense,
    shortViewport: state.layout.isShort,
    forceNarrowRow: isNarrow,
    inChatCard: props.inChatCard ?? false,
    openDetailOnPress: props.openDetailOnPress ?? false,
    followUpLabel: props.followUpLabel,
    selectedChatId: props.selectedChatId,
  });
  return useStableRecord({
    ...callbacks,
    card,
    isSelecting: state.isSelecting,
    isReadOnly: props.readOnly ?? false,
    isTrash: props.trashMode ?? false,
    limit: selectionLimit(props.maxSelection),
    userId: useAuthContext(({ authData }) => authData?.userId),
    narrowRows: rows,
  });
}
