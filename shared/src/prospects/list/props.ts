import type { ReactNode, RefCallback } from 'react';
import type { ChatId } from '@/conversation/types';
import type { CompanyBasicCardProps } from '../card/props';
import type { CompanyReportFile, ProspectCompany } from '../data/company';
import type { ProspectAdvancedFilter } from '../filter/model';
import type { FilterSources } from '../filter/props';
import type { OutreachPoolSuccess, SeaGroupSuccess } from '../grouping/props';

/** Returns whether at least one company changed. Shows the result to the user itself. */
export type LifecycleChange = (companyIds: readonly number[]) => Promise<boolean>;

/** Props for the rows. */
export type RowInputs = Pick<
  CompanyBasicCardProps,
  | 'followUpLabel'
  | 'onCompanyOpened'
  | 'onCustomizeEmail'
  | 'onOpenChatComposer'
  | 'onOpenDetail'
  | 'onQuoteFollowUp'
  | 'openDetailOnPress'
  | 'selectedChatId'
>;

/** Appearance and available actions of the list. */
interface ListMode {
  /** In a chat card: grouped by search rounds instead of pages. */
  inChatCard?: boolean;
  /** In a dialog for selecting companies. */
  pickerMode?: boolean;
  trashMode?: boolean;
  readOnly?: boolean;
  /** The companies are not from the customer store, so its loading states are ignored. */
  externalList?: boolean;
  /** The companies are still loading. The toolbar is already visible, or it would later move the filter down. */
  expectsCompanies?: boolean;
  disableDetailOpen?: boolean;
  hidePageTitle?: boolean;
  transparentSurface?: boolean;
  /** Can be wider than 1200 px. */
  stretchContent?: boolean;
  /** Ignores the store's later pages and its failures: a selected group is loaded separately. */
  hideLoadMoreIndicator?: boolean;
}

interface ListPlaces {
  /** Below the title. */
  filterHeaderSlot?: ReactNode;
  /** Before the filter chips. */
  listQueryTrailingSlot?: ReactNode;
  listFooterSlot?: ReactNode;
  emptyText?: string | undefined;
  /** Replaces the notice that there are no companies, or none that match. */
  emptyContent?: ReactNode;
  /** Receives the scrolling element once it contains companies, so that the parent can restore its position. */
  scroller?: RefCallback<HTMLElement> | undefined;
}

/** The list does not filter its companies: the parent does, locally or through the service. */
interface ListQuery extends FilterSources {
  searchQuery?: string;
  onSearchQueryChange?: ((text: string) => void) | undefined;
  advancedFilter?: ProspectAdvancedFilter;
  onAdvancedFilterChange?: ((filter: ProspectAdvancedFilter) => void) | undefined;
  /** Identifies the filters; a new value resets the list to page one. Default: search and filter. */
  listFilterKey?: string;
}

interface ListSelection {
  selectionMode?: boolean;
  onSelectionModeChange?: ((on: boolean) => void) | undefined;
  /** Always selecting, without batch actions. */
  lockSelectionMode?: boolean;
  selectionBlockReason?: ((company: ProspectCompany) => string | undefined) | undefined;
  maxSelection?: number | undefined;
  onSelectionLimitExceeded?: ((limit: number) => void) | undefined;
  preserveSelectionOnUnmount?: boolean;
}

export interface CompanyCardListProps extends RowInputs, ListMode, ListPlaces, ListQuery, ListSelection {
  /** In any order; the list sorts them. */
  companies: readonly ProspectCompany[];
  onOpenAnalysisTab?: ((companyId: number, chatId: ChatId) => void) | undefined;
  onOpenReportPreviewTab?: ((companyId: number, file: CompanyReportFile) => void) | undefined;
  onPaginationVisibleChange?: ((visible: boolean) => void) | undefined;
  onRequestMoreCustomers?: (() => void) | undefined;
  onOpenImport?: (() => void) | undefined;
  onOpenTrash?: (() => void) | undefined;
  onCloseTrash?: (() => void) | undefined;
  onTrashCompanies?: LifecycleChange | undefined;
  onRestoreCompanies?: LifecycleChange | undefined;
  onBatchQuoteFollowUp?: ((companies: readonly ProspectCompany[]) => void) | undefined;
  onBatchAddToGroupSuccess?: SeaGroupSuccess | undefined;
  onBatchAddToOutreachPoolSuccess?: OutreachPoolSuccess | undefined;
}

/** The list of a chat card. It loads and filters its companies itself. */
export interface ChatCardScopedCompanyListProps extends Pick<
  CompanyCardListProps,
  | 'onOpenChatComposer'
  | 'onOpenAnalysisTab'
  | 'onOpenDetail'
  | 'onOpenReportPreviewTab'
  | 'onSelectionModeChange'
  | 'onTrashCompanies'
  | 'scroller'
  | 'selectedChatId'
  | 'selectionMode'
> {
  chatCardId: number;
}

export interface SharingScopedCompanyListProps extends Pick<
  CompanyCardListProps,
  'companies' | 'onOpenDetail'
> {
  chatId: ChatId;
}
