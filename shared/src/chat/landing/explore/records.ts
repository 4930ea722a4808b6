/** An item as entered by editors; any field may be missing or invalid. */
export type ExploreItem = Partial<
  Record<
    | 'id'
    | 'card_type'
    | 'title'
    | 'summary'
    | 'cover_image_url'
    | 'case_type'
    | 'tags'
    | 'make_same_prompt'
    | 'share_url'
    | 'link_url'
    | 'activity_participant_count'
    | 'activity_end_time'
    | 'banner_slides',
    unknown
  >
>;
export interface ExploreTag {
  name?: unknown;
  sort_order?: unknown;
}

export interface ExploreTab {
  /** The trimmed name. Tags with the same name share it, and their content. */
  id: string;
  label: string;
  sortOrder: number;
}
export type CaseKind = 'customer_acquisition' | 'background_check' | 'agent' | 'outreach';

export interface ExploreCaseCard {
  id: string;
  /** "wide": with a cover image behind the text. */
  layout: 'wide' | 'compact';
  tag: { label: string; kind: CaseKind };
  title: string;
  description: string | null;
  highlights?: string[];
  imageUrl?: string;
  prompt: string;
  sharingHash: string;
}
export interface ExploreBannerSlide {
  id: string;
  imageUrl: string;
  title: string;
  subtitle: string;
  url: string;
}
export interface ExploreMediaCard {
  id: string;
  kind: 'activity' | 'link';
  tagLabel: string;
  imageUrl?: string;
  title: string;
  description: string | null;
  url: string;
  participantCount?: number;
  deadlineText?: string;
}
export type ExploreGridEntry =
  | { kind: 'case'; id: string; item: ExploreCaseCard }
  | { kind: 'banner'; id: string; slides: ExploreBannerSlide[] }
  | { kind: 'activity' | 'link'; id: string; item: ExploreMediaCard };
