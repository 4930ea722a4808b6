import { memo, useLayoutEffect, useMemo } from 'react';
import type { ChatId } from '@/conversation/types';
import { CompanyBasicCard } from '../../card/CompanyBasicCard';
import type { CompanyBasicCardProps } from '../../card/props';
import type { CompanyReportFile, ProspectCompany } from '../../data/company';
import { isOwnCompany } from '../../rules/rights';
import { useCustomerContext } from '../../store/store';
import { useIsSelected } from '../../store/use-company';
import type { NarrowRows } from './narrow-rows';
import type { CompanyCardListProps, RowInputs } from '../props';
import styles from './rows.module.css';
import { isMarkedDeleted, queueFullText } from '../selection/selection-rules';

/** Settings shared by all rows of a list; the same object until one of them changes. */
export interface RowSettings
  extends
    RowInputs,
    Pick<CompanyBasicCardProps, 'dense' | 'forceNarrowRow' | 'inChatCard' | 'shortViewport'>,
    Pick<CompanyCardListProps, 'onOpenChatFactsTab' | 'onOpenReportPreviewTab'> {
  isSelecting: boolean;
  isReadOnly: boolean;
  isTrash: boolean;
  /** The maximum number of selected companies; null for no limit. */
  limit: number | null;
  userId: string | undefined;
  narrowRows: NarrowRows;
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
  isDeleted: boolean,
  { isTrash, isSelecting, isReadOnly, userId, onTrash, onRestore }: RowSettings,
): CompanyBasicCardProps['lifecycleAction'] {
  const kind = isTrash || isDeleted ? 'restore' : 'trash';
  const change = kind === 'restore' ? onRestore : onTrash;
  if (!change || isSelecting || isReadOnly || !(isTrash || isOwnCompany(company, userId))) return undefined;
  return { kind, onPress: () => change(company) };
}

/** A company in the list. Selecting it renders only this row. */
export const CompanyRow = memo(function CompanyRow(props: CompanyRowProps) {
  const { company, settings, above, below } = props;
  const { limit, narrowRows, isTrash, onOpenChatFactsTab, onOpenReportPreviewTab } = settings;
  const { id } = company;
  const isSelected = useIsSelected(id);
  const isFull = useCustomerContext(
    ({ selectedCompanyIds }) => limit !== null && selectedCompanyIds.length >= limit,
  );
  const isDeleted = isMarkedDeleted(company, isTrash);
  const isSelecting = settings.isSelecting && !isDeleted;
  const blockReason =
    props.blockReason ?? (isFull && !isSelected && limit !== null ? queueFullText(limit) : undefined);
  // A layout effect runs before the card's cleanup, which must not count as "fits".
  useLayoutEffect(() => () => narrowRows.markUnmounted(id), [narrowRows, id]);

  const lifecycleAction = useMemo(
    () => lifecycleActionOf(company, isDeleted, settings),
    [company, isDeleted, settings],
  );
  const tabs = useMemo(
    () => ({
      onOpenChatFactsTab: onOpenChatFactsTab && ((chatId: ChatId) => onOpenChatFactsTab(id, chatId)),
      onOpenReportPreviewTab:
        onOpenReportPreviewTab && ((file: CompanyReportFile) => onOpenReportPreviewTab(id, file)),
    }),
    [id, onOpenChatFactsTab, onOpenReportPreviewTab],
  );
  return (
    <div className={styles.row} style={{ paddingTop: above, paddingBottom: below }}>
      <div
        className={styles.company}
        data-unread={(!company.is_read && !isTrash && !settings.isSelecting && !isDeleted) || undefined}
      >
        <CompanyBasicCard
          company={company}
          dense={settings.dense ?? false}
          shortViewport={settings.shortViewport ?? false}
          forceNarrowRow={settings.forceNarrowRow ?? false}
          onNarrowRowFitChange={narrowRows.report}
          inChatCard={settings.inChatCard ?? false}
          openDetailOnPress={settings.openDetailOnPress ?? false}
          onCompanyOpened={settings.onCompanyOpened}
          followUpLabel={settings.followUpLabel}
          selectedChatId={settings.selectedChatId}
          {...(!isDeleted && {
            ...tabs,
            enableWalkitQuoteStep: props.isTourStep,
            onOpenDetail: isTrash ? undefined : settings.onOpenDetail,
            onQuoteFollowUp: settings.onQuoteFollowUp,
            onOpenChatComposer: settings.onOpenChatComposer,
            onCustomizeEmail: settings.onCustomizeEmail,
          })}
          readOnly={settings.isReadOnly || isTrash || isDeleted}
          presentAsDeleted={isTrash || isDeleted}
          selectionMode={isSelecting}
          selectOnCardPress={isSelecting}
          selectionBlockReason={isSelecting ? blockReason : undefined}
          lifecycleAction={lifecycleAction}
        />
      </div>
    </div>
  );
});
