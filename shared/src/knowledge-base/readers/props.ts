import type { RefObject } from 'react';
import type { KbNavEntry, KbOverview } from '../api/records';
import type { PageOpeners } from '../view/navigate';

export interface ReaderProps extends PageOpeners {
  /** A new value reloads the text after an edit or a build. */
  refreshToken?: number;
  /** The scrolling column. */
  scrollRef: RefObject<HTMLElement | null>;
}
export interface KbWikiPageProps extends ReaderProps {
  nav: readonly KbNavEntry[];
  pagePath: string | null;
  statsSources: number;
  onTitleChange: (title: string) => void;
}
export interface KbDeliverablesPageProps extends ReaderProps {
  items: NonNullable<KbOverview['deliverables']>;
  slug: string | null;
  company: string;
  onBack: () => void;
}
