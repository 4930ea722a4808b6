import type { ReactNode, RefCallback } from 'react';
import type { ChatId } from '@/conversation/types';
import type { CompanyBasicCardProps } from '../card/props';
import type { CompanyReportFile, ProspectCompany } from '../data/company';
import type { ProspectAdvancedFilter } from '../filter/model';
import type { FilterSources } from '../filter/props';
import type { OutreachPoolSuccess, SeaGroupSuccess } from '../grouping/props';

/** Gives whether at least one company has changed; tells the user itself. */
export type LifecycleChange = (companyIds: readonly number[]) => Promise<boolean>;

/** What every row is given as it stands. */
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

/** How the list looks and what may be done in it. */
interface ListMode {
  /** With rounds, without pages. */
  inChatCard?: boolean;
  /** In a dialog that collects companies. */
  pickerMode?: boolean;
  trashMode?: boolean;
  readOnly?: boolean;
  /** The companies do not come from the customer store: what that one loads does not matter. */
  externalList?: boolean;
  disableDetailOpen?: boolean;
  hidePageTitle?: boolean;
  transparentSurface?: boolean;
  /** Wider than 1200. */
  stretchContent?: boolean;
  hideLoadMoreIndicator?: boolean;
}

interface ListPlaces {
  /** Under the title. */
  filterHeaderSlot?: ReactNode;
  /** Before the chips of the filter. */
  listQueryTrailingSlot?: ReactNode;
  listFooterSlot?: ReactNode;
  emptyText?: string | undefined;
  /** In place of any text. */
  emptyContent?: ReactNode;
  /** Given the element that scrolls once it holds companies, for whoever remembers how far. */
  scroller?: RefCallback<HTMLElement> | undefined;
}

/** The list never narrows its companies: whoever shows it does, locally or at the service. */
interface ListQuery extends FilterSources {
  searchQuery?: string;
  onSearchQueryChange?: ((text: string) => void) | undefined;
  advancedFilter?: ProspectAdvancedFilter;
  onAdvancedFilterChange?: ((filter: ProspectAdvancedFilter) => void) | undefined;
  /** Names what narrows the list: another one leads back to the first page. Without it: search and filter. */
  listFilterKey?: string;
}

interface ListSelection {
  selectionMode?: boolean;
  onSelectionModeChange?: ((on: boolean) => void) | undefined;
  /** Always on, without batch actions. */
  lockSelectionMode?: boolean;
  selectionBlockReason?: ((company: ProspectCompany) => string | undefined) | undefined;
  maxSelection?: number | undefined;
  onSelectionLimitExceeded?: ((limit: number) => void) | undefined;
  preserveSelectionOnUnmount?: boolean;
}

export interface CompanyCardListProps extends RowInputs, ListMode, ListPlaces, ListQuery, ListSelection {
  /** In any order. */
  companies: readonly ProspectCompany[];
  onOpenChatFactsTab?: ((companyId: number, chatId: ChatId) => void) | undefined;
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

/** The companies of one chat card. It reads, narrows, trashes and restores them itself. */
export interface ChatCardScopedCompanyListProps extends Pick<
  CompanyCardListProps,
  | 'advancedFilter'
  | 'availableTags'
  | 'onAdvancedFilterChange'
  | 'onBatchAddToGroupSuccess'
  | 'onBatchAddToOutreachPoolSuccess'
  | 'onOpenChatComposer'
  | 'onOpenChatFactsTab'
  | 'onOpenDetail'
  | 'onOpenReportPreviewTab'
  | 'onRestoreCompanies'
  | 'onSearchQueryChange'
  | 'onSelectionModeChange'
  | 'onTrashCompanies'
  | 'scroller'
  | 'searchQuery'
  | 'selectedChatId'
  | 'selectionMode'
> {
  chatCardId: number;
  isSending?: boolean;
}

export interface SharingScopedCompanyListProps extends Pick<
  CompanyCardListProps,
  'companies' | 'onOpenDetail'
> {
  chatId?: ChatId | null;
}
