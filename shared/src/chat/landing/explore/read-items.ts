import { textOrNull } from '@/platform/read-value';
import type { CasePreviewItem } from '../../window/slots';
import { formatActivityDeadlineText } from './deadline';
import type {
  CaseKind,
  ExploreBannerSlide,
  ExploreCaseCard,
  ExploreGridEntry,
  ExploreItem,
  ExploreMediaCard,
  ExploreTab,
  ExploreTag,
} from './records';

const readTexts = (value: unknown): string[] =>
  Array.isArray(value)
    ? value.filter((text): text is string => typeof text === 'string' && text.trim() !== '')
    : [];

/** Returns a whole number, also from a text that starts with one. */
export function parseIntMaybe(value: unknown): number | undefined {
  const number = typeof value === 'string' ? Number.parseInt(value, 10) : value;
  return typeof number === 'number' && Number.isFinite(number) ? Math.floor(number) : undefined;
}

export const mapExploreTagsToTabs = (tags: readonly ExploreTag[]): ExploreTab[] =>
  tags
    .map(({ name, sort_order }) => {
      const id = textOrNull(name)?.trim() ?? '';
      return { id, label: id, sortOrder: typeof sort_order === 'number' ? sort_order : 0 };
    })
    .filter(({ id }) => id)
    .toSorted((one, other) => one.sortOrder - other.sortOrder);

const CASE_TYPE_TO_KIND: Partial<Record<string, CaseKind>> = {
  获客: 'customer_acquisition',
  背调: 'background_check',
  智能体: 'agent',
  开发信: 'outreach',
};
const mapCaseTypeToTag = (type: unknown): ExploreCaseCard['tag'] => {
  const label = textOrNull(type) || '案例';
  return { label, kind: CASE_TYPE_TO_KIND[label] ?? 'customer_acquisition' };
};

/** Returns the sharing hash in a link's query, which ends at "#". */
export function parseSharingHash(address: string | null): string | null {
  const query = /\?([^#]*)/.exec(address ?? '')?.[1];
  return query === undefined ? null : new URLSearchParams(query).get('sharing_hash');
}

/** Returns null unless the item has a title, a prompt and a shared chat. */
function mapExploreItemToCaseCard(item: ExploreItem): ExploreCaseCard | null {
  const title = textOrNull(item.title);
  const prompt = textOrNull(item.make_same_prompt);
  const sharingHash = parseSharingHash(textOrNull(item.share_url));
  if (!title || !prompt || !sharingHash) return null;
  const cover = textOrNull(item.cover_image_url);
  const highlights = readTexts(item.tags);
  return {
    id: String(item.id),
    layout: cover ? 'wide' : 'compact',
    tag: mapCaseTypeToTag(item.case_type),
    title,
    description: textOrNull(item.summary),
    ...(highlights.length ? { highlights } : {}),
    ...(cover ? { imageUrl: cover } : {}),
    prompt,
    sharingHash,
  };
}

const resolveMediaCardTagLabel = ({ tags }: ExploreItem, type: 'ACTIVITY' | 'LINK'): string =>
  readTexts(tags)[0]?.trim() ?? (type === 'ACTIVITY' ? '活动' : '资讯');

function mapExploreItemToMediaCard(item: ExploreItem, type: 'ACTIVITY' | 'LINK'): ExploreMediaCard | null {
  const title = textOrNull(item.title);
  const url = textOrNull(item.link_url);
  if (!title || !url) return null;
  const cover = textOrNull(item.cover_image_url);
  const participantCount = parseIntMaybe(item.activity_participant_count);
  const deadlineText = formatActivityDeadlineText(textOrNull(item.activity_end_time));
  return {
    id: String(item.id),
    kind: type === 'ACTIVITY' ? 'activity' : 'link',
    tagLabel: resolveMediaCardTagLabel(item, type),
    title,
    description: textOrNull(item.summary),
    url,
    ...(cover ? { imageUrl: cover } : {}),
    ...(participantCount === undefined ? {} : { participantCount }),
    ...(deadlineText ? { deadlineText } : {}),
  };
}

/** Skips slides without an image or a link. */
function mapBannerItemToSlides({ id, banner_slides: slides }: ExploreItem): ExploreBannerSlide[] {
  if (!Array.isArray(slides)) return [];
  return (slides as (Record<string, unknown> | null)[]).flatMap((slide, index) => {
    const imageUrl = textOrNull(slide?.['cover_image_url']);
    const url = textOrNull(slide?.['link_url']);
    if (!imageUrl || !url) return [];
    const [title, subtitle] = [slide?.['title'], slide?.['subtitle']].map((text) => textOrNull(text) ?? '');
    return [
      { id: `carousel-${String(id)}-${index}`, imageUrl, title: title ?? '', subtitle: subtitle ?? '', url },
    ];
  });
}

function toGridEntry(item: ExploreItem): ExploreGridEntry | null {
  switch (item.card_type) {
    case 'CASE': {
      const card = mapExploreItemToCaseCard(item);
      return card && { kind: 'case', id: card.id, item: card };
    }
    case 'BANNER': {
      const slides = mapBannerItemToSlides(item);
      return slides.length ? { kind: 'banner', id: String(item.id), slides } : null;
    }
    case 'ACTIVITY':
    case 'LINK': {
      const card = mapExploreItemToMediaCard(item, item.card_type);
      return card && { kind: card.kind, id: card.id, item: card };
    }
    default:
      return null;
  }
}

/** Returns the valid items of a tab in the editors' order. */
export const mapExploreItemsToContentGrid = (items: readonly ExploreItem[]): ExploreGridEntry[] =>
  items.map(toGridEntry).filter((entry) => entry !== null);

export const mapCaseToPreviewItem = ({
  id,
  title,
  description,
  prompt,
  sharingHash,
}: ExploreCaseCard): CasePreviewItem => ({
  id,
  title,
  prompt,
  sharingHash,
  ...(description === null ? {} : { description }),
});
