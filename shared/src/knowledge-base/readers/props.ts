import type { RefObject } from 'react';
import type { KbNavEntry, KbOverview } from '../api/records';

export interface ReaderProps {
  /** Another number asks for the text again: it was edited. */
  refreshToken?: number;
  /** The column that scrolls. */
  scrollRef: RefObject<HTMLElement | null>;
  onOpenPage: (path: string) => void;
  onOpenDeliverable: (slug: string) => void;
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
