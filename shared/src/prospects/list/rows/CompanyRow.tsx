import { memo, useEffect, useMemo } from 'react';
import type { ChatId } from '@/conversation/types';
import { CompanyBasicCard } from '../../card/CompanyBasicCard';
import type { CompanyBasicCardProps } from '../../card/props';
import type { CompanyReportFile, ProspectCompany } from '../../data/company';
import { isOwnCompany } from '../../rules/rights';
import { useCustomerContext } from '../../store/store';
import { useIsSelected } from '../../store/use-company';
import type { CompanyCardListProps, RowInputs } from '../props';
import { isMarkedDeleted, queueFullText } from '../selection/selection-rules';
import type { NarrowRows } from './narrow-rows';
import styles from './rows.module.css';

/** Settings shared by all rows of a list; the same object until one of them changes. */
export interface RowSettings {
  /** Passed to each card unchanged. */
  card: RowInputs & Pick<CompanyBasicCardProps, 'dense' | 'forceNarrowRow' | 'inChatCard' | 'shortViewport'>;
  isSelecting: boolean;
  isReadOnly: boolean;
  /** The list is the recycle bin. */
  isTrash: boolean;
  /** The maximum number of selected companies; null for no limit. */
  limit: number | null;
  userId: string | undefined;
  narrowRows: NarrowRows;
  onOpenAnalysisTab: CompanyCardListProps['onOpenAnalysisTab'];
  onOpenReportPreviewTab: CompanyCardListProps['onOpenReportPreviewTab'];
  onTrash: ((company: ProspectCompany) => void) | undefined;
  onRestore: ((company: ProspectCompany) => void) | undefined;
}

interface CompanyRowProps {
  company: ProspectCompany;
  settings: RowSettings;
  /** Why the parent does not allow selecting it. */
  blockReason: string | undefined;
  /** The first-use tour can highlight this row. */
  isTourStep: boolean;
  /** Spacing in px. */
  above: number;
  below: number;
}

/** Returns the row's trash or restore action. */
function lifecycleActionOf(
  company: ProspectCompany,
  { isTrash, isSelecting, isReadOnly, userId, onTrash, onRestore }: RowSettings,
): CompanyBasicCardProps['lifecycleAction'] {
  const kind = isTrash || company.is_deleted ? 'restore' : 'trash';
  const change = kind === 'restore' ? onRestore : onTrash;
  if (!change || isSelecting || isReadOnly || !(isTrash || isOwnCompany(company, userId))) return undefined;
  return { kind, onPress: () => change(company) };
}

/** A company in the list. Selecting it renders only this row. */
export const CompanyRow = memo(function CompanyRow(props: CompanyRowProps) {
  const { company, settings, above, below } = props;
  const { limit, narrowRows, isTrash, onOpenAnalysisTab, onOpenReportPreviewTab } = settings;
  const { id } = company;
  const isSelected = useIsSelected(id);
  const isFull = useCustomerContext(
    ({ selectedCompanyIds }) => limit !== null && selectedCompanyIds.length >= limit,
  );
  const isSelecting = settings.isSelecting && !isMarkedDeleted(company, isTrash);
  const isDeleted = isTrash || company.is_deleted === true;
  const blockReason =
    props.blockReason ?? (isFull && !isSelected && limit !== null ? queueFullText(limit) : undefined);
  useEffect(() => () => narrowRows.markUnmounted(id), [narrowRows, id]);

  const lifecycleAction = useMemo(() => lifecycleActionOf(company, settings), [company, settings]);
  const tabs = useMemo(
    () => ({
      onOpenAnalysisTab: onOpenAnalysisTab && ((chatId: ChatId) => onOpenAnalysisTab(id, chatId)),
      onOpenReportPreviewTab:
        onOpenReportPreviewTab && ((file: CompanyReportFile) => onOpenReportPreviewTab(id, file)),
    }),
    [id, onOpenAnalysisTab, onOpenReportPreviewTab],
  );
  return (
    <div className={styles.row} style={{ paddingTop: above, paddingBottom: below }}>
      <div
        className={styles.company}
        data-unread={(!company.is_read && !isDeleted && !settings.isSelecting) || undefined}
      >
        <CompanyBasicCard
          {...settings.card}
          {...tabs}
          company={company}
          onNarrowRowFitChange={narrowRows.report}
          enableWalkitQuoteStep={props.isTourStep}
          readOnly={settings.isReadOnly || isDeleted}
          presentAsDeleted={isDeleted}
          selectionMode={isSelecting}
          selectOnCardPress
          selectionBlockReason={isSelecting ? blockReason : undefined}
          lifecycleAction={lifecycleAction}
        />
      </div>
    </div>
  );
});
