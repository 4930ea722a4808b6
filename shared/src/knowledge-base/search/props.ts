/**
 * Types the query and callbacks of a search page, whose onError may carry a retry.
 */
export interface KbSearchPageProps {
  query: string;
  onChangeQuery: (query: string) => void;
  onOpenPage: (path: string) => void;
  /** Gets the document's path. */
  onOpenDeliverable: (path: string) => void;
  onError: (message: string | null, retry?: () => void) => void;
}
