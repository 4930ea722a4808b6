import type { ProspectCompany } from '../data/company';
import type { CompanyProfileActions } from '../profile/props';

export interface OpenDetailOptions {
  /** Opens the edit form. */
  edit?: boolean;
}

export interface CompanyBasicCardProps extends CompanyProfileActions {
  company: ProspectCompany;
  /** If missing, the full profile cannot be opened. */
  onOpenDetail?: ((company: ProspectCompany, options?: OpenDetailOptions) => void) | undefined;
  /** A press opens the profile instead of unfolding the card. */
  openDetailOnPress?: boolean;
  /** The window is too low to unfold a card. */
  shortViewport?: boolean;
  /** Asks about the company if there is no `onOpenChatComposer`. */
  onQuoteFollowUp?: ((company: ProspectCompany) => void) | undefined;
  /** By default the website opens in the browser. */
  onOpenExternalLink?: ((address: string, options: { unreachable: boolean }) => void) | undefined;
  /** Called after a press on an unread company has marked it as read. */
  onCompanyOpened?: ((company: ProspectCompany) => void) | undefined;
  selectionMode?: boolean;
  /** In selection mode, a press selects the company. */
  selectOnCardPress?: boolean;
  /** Why it cannot be selected: dims the row and describes its checkbox. */
  selectionBlockReason?: string | undefined;
  readOnly?: boolean;
  /** The company is in the recycle bin. */
  presentAsDeleted?: boolean;
  lifecycleAction?: { kind: 'trash' | 'restore'; onPress: () => void } | undefined;
  inChatCard?: boolean;
  /** "追问" is a step of the first-use tour. */
  enableWalkitQuoteStep?: boolean;
  /** All rows of a list share one layout: each reports whether it needs the narrow one, and the list decides. */
  forceNarrowRow?: boolean;
  onNarrowRowFitChange?: ((companyId: number, needsNarrow: boolean) => void) | undefined;
  /** Uses the compact layout for narrow lists. */
  dense?: boolean;
}
