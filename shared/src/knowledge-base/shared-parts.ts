import { sharedPart } from '@/platform/shared-part';
import type { KbOverview } from './api/records';

/** What editing brings into the pages of the knowledge base. */

export type KbEditRoute =
  | { name: 'wiki'; params: { path: string } }
  | { name: 'deliverables'; params: { slug: string } };
/** The page that is edited, as it stands on screen. */
export interface KbEditedPage {
  /** "#article-body"; its `data-page` is the page's path. */
  article: () => HTMLElement | null;
  scroller: () => HTMLElement | null;
  /** Reads the text anew; the reader's place is kept. */
  refresh: () => void;
}
export interface EditPanelProps {
  route: KbEditRoute;
  page: KbEditedPage;
  overview: KbOverview | null;
  /** It stands there while closed too: it also offers to quote what is selected. */
  open: boolean;
  onOpen: () => void;
  onClose: () => void;
  /** The service does not offer it: there is no way in any more. */
  onUnavailable: () => void;
  onToast: (text: string) => void;
  writesDisabled: boolean;
  readOnly: boolean;
  ownerUserId?: string | null;
  ownerName?: string | null;
}
/** A column beside the page. */
export const EditPanel = sharedPart<EditPanelProps>(
  async () => (await import('./editing/panel/EditPanel')).EditPanel,
);

export interface FilesViewProps {
  /** What is looked for: the top bar and the library's own toolbar show the same text. */
  query: string;
  onQueryChange: (query: string) => void;
  /** Another number reads the library again. */
  searchToken: number;
  onToast: (text: string) => void;
  onUsageChange: (usage: { totalBytes?: number; limitBytes?: number } | null) => void;
}
export const KbFilesPage = sharedPart<FilesViewProps>(
  async () => (await import('./library/FilesView')).FilesView,
  'fills',
);

export interface BuildsViewProps {
  onOpenPage: (path: string) => void;
  onOpenDeliverable: (slug: string) => void;
}
export const KbBuildsPage = sharedPart<BuildsViewProps>(
  async () => (await import('./build-records/BuildsView')).BuildsView,
  'fills',
);

export interface KbVersionHistoryProps {
  /** Draws nothing without one. */
  path: string | null;
  onRestored: () => void;
}
/** The button in a page's head, with its dialog. */
export const KbVersionHistory = sharedPart<KbVersionHistoryProps>(
  async () => (await import('./history/KbVersionHistory')).KbVersionHistory,
);
