import { expect, it } from 'vitest';
import { formatActivityDeadlineText } from './deadline';
import {
  mapExploreItemsToContentGrid,
  mapExploreTagsToTabs,
  parseIntMaybe,
  parseSharingHash,
} from './read-items';

const CASE = {
  id: 1,
  card_type: 'CASE',
  title: '案例',
  make_same_prompt: '找买家',
  share_url: 'https://x.example/sharing?sharing_hash=a%2Bb',
};
const LINK = { id: 2, card_type: 'LINK', title: '新闻', link_url: 'https://x.example/news' };
const slide = { cover_image_url: 'a.png', link_url: 'https://x.example' };
const first = (item: object) => mapExploreItemsToContentGrid([item])[0];

it('sorts tabs by their number and skips those without a name', () => {
  const tags = [
    { name: 'b', sort_order: 2 },
    { name: ' a ', sort_order: 1 },
    { name: ' ' },
    { name: 5 },
    { name: 'c' },
  ];
  expect(mapExploreTagsToTabs(tags).map(({ id }) => id)).toEqual(['c', 'a', 'b']);
});

it.each([
  ['no title', { ...CASE, title: '' }],
  ['no prompt', { ...CASE, make_same_prompt: '' }],
  ['no shared chat', { ...CASE, share_url: 'https://x.example/sharing' }],
  ['no address', { ...LINK, link_url: null }],
  ['no slide with a link', { id: 3, card_type: 'BANNER', banner_slides: [{ ...slide, link_url: '' }, null] }],
  ['an unknown type', { ...LINK, card_type: 'link' }],
])('shows no card with %s', (_, item) => expect(first(item)).toBeUndefined());

it('tolerates loosely entered data', () => {
  expect(first({ ...CASE, case_type: '展会', tags: ['出口', '  ', 5], cover_image_url: '' })).toMatchObject({
    item: {
      layout: 'compact',
      tag: { label: '展会', kind: 'customer_acquisition' },
      highlights: ['出口'],
      sharingHash: 'a+b',
    },
  });
  expect(first({ ...LINK, tags: [' ', ' 独家 '] })).toMatchObject({
    kind: 'link',
    item: { tagLabel: '独家' },
  });
  const banner = { id: 3, card_type: 'BANNER', banner_slides: [slide, { ...slide, link_url: null }, slide] };
  expect(first(banner)).toMatchObject({ slides: [{ id: 'carousel-3-0' }, { id: 'carousel-3-2' }] });
  expect([12.7, '120人', 'abc', null].map(parseIntMaybe)).toEqual([12, 120, undefined, undefined]);
});

it.each([
  ['https://x.example/s?a=1&sharing_hash=ab#top', 'ab'],
  ['https://x.example/#/s?sharing_hash=ab', 'ab'],
  ['https://x.example/s?a=1', null],
  [null, null],
])('finds the sharing hash in %s', (address, hash) => expect(parseSharingHash(address)).toBe(hash));

it.each([
  [25.5, '距离活动结束还有1天1小时'],
  [5, '距离活动结束还有5小时'],
  [0.5, '距离活动结束还有0小时'],
  [-1, null],
])('formats the remaining time of an activity that ends in %s hours', (hours, text) => {
  const now = Date.parse('2026-05-01T08:00:00Z');
  expect(formatActivityDeadlineText(new Date(now + hours * 3_600_000).toISOString(), now)).toBe(text);
});
