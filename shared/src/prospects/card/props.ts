import type { ProspectCompany } from '../data/company';
import type { CompanyProfileActions } from '../profile/props';

export interface OpenDetailOptions {
  /** Begins with the form. */
  edit?: boolean;
}

export interface CompanyBasicCardProps extends CompanyProfileActions {
  company: ProspectCompany;
  /** Without it nothing leads to the full profile. */
  onOpenDetail?: ((company: ProspectCompany, options?: OpenDetailOptions) => void) | undefined;
  /** A press opens the profile instead of unfolding the card. */
  openDetailOnPress?: boolean;
  /** The window is too low for an unfolded card. */
  shortViewport?: boolean;
  /** An unread company has been opened. */
  onCompanyOpened?: ((company: ProspectCompany) => void) | undefined;
  selectionMode?: boolean;
  selectOnCardPress?: boolean;
  /** Why it may not be ticked: dims the row and describes its tick box. */
  selectionBlockReason?: string | undefined;
  readOnly?: boolean;
  /** It lies in the recycle bin. */
  presentAsDeleted?: boolean;
  lifecycleAction?: { kind: 'trash' | 'restore'; onPress: () => void } | undefined;
  inChatCard?: boolean;
  /** Asks about the company where nobody takes a `ChatComposerRequest`. */
  onQuoteFollowUp?: ((company: ProspectCompany) => void) | undefined;
  /** "追问" is a station of the first-use tour. */
  enableWalkitQuoteStep?: boolean;
  onOpenExternalLink?: ((address: string, options: { unreachable: boolean }) => void) | undefined;
  forceNarrowRow?: boolean;
  onNarrowRowFitChange?: ((companyId: number, needsNarrow: boolean) => void) | undefined;
  /** Three short lines, for narrow lists. */
  dense?: boolean;
}
