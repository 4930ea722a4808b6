import type { EditRoleTarget } from './roles';

/** The visible page that is being edited. */
export interface KbEditedPage {
  /** "#article-body"; its `data-page` is the page's path. */
  article: () => HTMLElement | null;
  scroller: () => HTMLElement | null;
  /** Reloads the text and keeps the scroll position. */
  refresh: () => void;
}

export interface EditPanelProps {
  target: EditRoleTarget;
  page: KbEditedPage;
  /** The panel is mounted while closed too: it also offers to quote the selected text. */
  open: boolean;
  onOpen: () => void;
  onClose: () => void;
  /** Called if the service does not offer editing; the edit button is then hidden. */
  onUnavailable: () => void;
  onToast: (text: string) => void;
  /** The storage space is used up, so new requests cannot be sent. */
  writesDisabled: boolean;
  /** Shows another user's conversation, which can only be read. No screen does so yet. */
  readOnly: boolean;
  /** That user. */
  ownerUserId?: string | null;
  ownerName?: string | null;
}
