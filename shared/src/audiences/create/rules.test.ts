import { expect, test } from 'vitest';
import { conditionsOf, EMPTY_FORM, fillAudienceForm } from './audience-form';
import { deriveAudienceName } from './audience-name';
import { buildAudiencePresetDraft, formatPresetMonthDay, resolveAudiencePresetList } from './presets';

test.each([
  [[], '', ['供应商'], '新客群'],
  [['美国', ' '], '定制纸袋', [], '美国 · 定制纸袋'],
  // Of the company types only suppliers are named.
  [['美国', '德国', '法国'], '', ['采购商', '供应商'], '美国、德国等 · 供应商'],
  [[], '不锈钢保温杯及户外露营用品套装', [], '不锈钢保温杯及户外露营用'],
])('names the conditions %s %s %s "%s"', (countries, product, companyTypes, name) => {
  expect(deriveAudienceName(countries, product, companyTypes)).toBe(name);
});

test('splits the conditions of a preset and replaces the form with them', () => {
  const preset = { id: 1, title: ' ', countries: ['美国、加拿大', '美国'], product: '纸袋/礼品袋, 纸袋' };
  const draft = buildAudiencePresetDraft(preset);
  expect(draft).toMatchObject({
    countries: ['美国', '加拿大'],
    products: ['纸袋', '礼品袋'],
    companyTypes: [],
  });
  const typed = { ...EMPTY_FORM, countries: ['德国'], sellingPoints: '7 天出样' };
  expect(fillAudienceForm(typed, preset, draft)).toMatchObject({
    // This preset has no title, so the audience is named after the previous conditions.
    name: '德国',
    product: '纸袋、礼品袋',
    sellingPoints: '',
    presetId: 1,
  });
});

test('the collapsed list shows four presets and the selected one', () => {
  const five = [1, 2, 3, 4, 5].map((id) => ({ id }));
  expect(resolveAudiencePresetList(five, false, 3)).toEqual({ visible: five.slice(0, 4), hiddenCount: 1 });
  expect(resolveAudiencePresetList(five, false, 5)).toEqual({ visible: five, hiddenCount: 0 });
});

test('an invalid time of a preset is not shown', () => {
  expect(formatPresetMonthDay('unknown')).toBe('');
});

test('copies the filled conditions, whatever separators they use', () => {
  const prompt_slots = { icp: { countries: '美国,德国、 ' }, seller: { selling_points: ' ' } };
  expect(conditionsOf({ id: 1, name: '甲', prompt_slots })).toEqual({ countries: ['美国', '德国'] });
});
