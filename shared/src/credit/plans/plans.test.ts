/*
 * Checks the pure logic behind the plan cards: which offer a user gets per tier, how a description
 * is parsed and how a discount is rounded. The offer cases merge a situation into `usual` and
 * compare the four cards as one string, with `isCompact` left at false.
 */
import { expect, it } from 'vitest';
import { calculateDiscountZhe } from '../prices';
import { parseDescriptionLines, parseDescriptionSections, parseSectionTitleTag } from './description';
import { offerOf, type Offer } from './offers';

/**
 * Null becomes an empty string, so a row that starts with a space has no trial offer. "×" marks a
 * blocked purchase.
 */
const text = (offer: Offer | null): string => {
  if (!offer) return '';
  if (offer.kind === 'renew') return '立即续费';
  return offer.kind === 'state' ? offer.text : offer.label + (offer.isBlocked ? '×' : '');
};
/**
 * 23 is one month below the limit of 24, so lower tiers stay buyable unless a case overrides it.
 */
const usual = { hasEnded: false, enableRenewal: true, allowDowngrade: true, queuedMonths: 23 };

// The offers of trial, basic, standard and premium.
it.each([
  [{ tier: 0 }, '当前套餐 立即抢购 立即抢购 立即抢购'],
  [{ tier: 0, hasEnded: true }, '体验已结束 立即抢购 立即抢购 立即抢购'],
  [{ tier: 1 }, ' 立即续费 立即抢购 立即抢购'],
  [{ tier: 2 }, ' 立即购买 立即续费 立即抢购'],
  [{ tier: 2, queuedMonths: 24 }, ' 已达24个月上限× 立即续费 立即抢购'],
  [{ tier: 2, queuedMonths: 24, iosStatus: 'GRACE_PERIOD' }, ' 请先取消iOS订阅× 立即续费 立即抢购'],
  [{ tier: 2, allowDowngrade: false }, '  立即续费 立即抢购'],
  [{ tier: 3, enableRenewal: false }, ' 立即购买 立即购买 当前套餐'],
  [{ tier: 4 }, ' 立即购买 立即购买 '],
  [{ tier: 4, allowDowngrade: false }, '   '],
])('offers %o "%s"', (situation, offers) =>
  expect(
    [0, 1, 2, 3].map((card) => text(offerOf(card, { ...usual, ...situation })).replaceAll(' ', '')).join(' '),
  ).toBe(offers),
);

it('parses the marked lines of a description', () => {
  // Covers a detail before the first feature and a mark without text, which are both dropped, as
  // well as "\r\n", leading spaces and a blank line.
  const lines = parseDescriptionLines('>too early\n企业档案\r\n >>a\n>\n>>>b\n\n>c\n触达');
  expect(parseDescriptionSections(lines)).toEqual([
    {
      title: '企业档案',
      lines: [
        { type: 'description', text: 'a' },
        { type: 'indentedSubtitle', text: 'b' },
        { type: 'subtitle', text: 'c' },
      ],
    },
    { title: '触达', lines: [] },
  ]);
  expect(parseDescriptionSections(parseDescriptionLines(null))).toEqual([]);
});

// The last separator wins. If either side would be empty, the whole title stays and there is no
// label.
it.each([
  ['企业档案 - 新', '企业档案', '新'],
  ['A - B - 新', 'A - B', '新'],
  ['A-B', 'A-B', null],
  [' - 新', ' - 新', null],
  ['A - ', 'A - ', null],
])('splits "%s" into %s and the label %s', (title, displayTitle, label) =>
  expect(parseSectionTitleTag(title)).toEqual({ displayTitle, label }),
);

// 39 of 57 is 68.4 percent, rounded up to 69 and so 6.9. Without the correction 7 of 25 would give
// 2.9.
it.each([
  [57, 39, 6.9],
  [49, 39, 8],
  [25, 7, 2.8],
  [null, 39, 0],
  [58, 0, 0],
])('discount from %s to %s yuan is %s折', (original, price, zhe) =>
  expect(calculateDiscountZhe(original, price)).toBe(zhe),
);
