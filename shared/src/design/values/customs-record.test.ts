/*
 * Pins down how values of customs records are cleaned and shown: numbers with separators and a
 * unit, gaps as a dash, and the name of the company with its fallbacks. Numbers, numeric strings,
 * blanks and null are mixed, because each of them has to give a presentable text.
 */
import { expect, it } from 'vitest';
import {
  formatTendataAmount,
  formatTendataArrayField,
  formatTendataNumberWithUnit,
  formatTendataWeightKg,
  getTendataExportLocation,
  getTendataProcurementLocation,
  normalizeNullableNumberOrString,
  normalizeStringArrayOrNull,
  normalizeTendataRecordSize,
  resolveTendataCompanyName,
} from './customs-record';

// Zero is a value and keeps its unit, while blank, null and NaN count as missing. Text that is not
// a number is shown as it is.
it.each([
  [1234567.5, '$1,234,567.5', '1,234,567.5 KG'],
  [' 12.5 ', '$12.5', '12.5 KG'],
  [0, '$0', '0 KG'],
  ['N/A', '$N/A', 'N/A KG'],
  ['  ', '-', '-'],
  [null, '-', '-'],
  [Number.NaN, '-', '-'],
])('%j as amount %s and weight %s', (value, amount, weight) => {
  expect(formatTendataAmount(value)).toBe(amount);
  expect(formatTendataWeightKg(value)).toBe(weight);
});

it('shows missing values as "-" or leaves them out', () => {
  expect(formatTendataNumberWithUnit(5, '  ')).toBe('5');
  expect([formatTendataArrayField(['8471', '8473']), formatTendataArrayField([])]).toEqual([
    '8471, 8473',
    '-',
  ]);
  expect(getTendataProcurementLocation({ placeOfDestinationCn: ' ', countryOfDestination: ' 德国 ' })).toBe(
    '德国',
  );
  expect(getTendataExportLocation({})).toBe('-');
  // Numbers become strings here, and a list with nothing left gives null instead of an empty list.
  expect(normalizeStringArrayOrNull([' a ', '', null, 3])).toEqual(['a', '3']);
  expect(normalizeStringArrayOrNull(['', null])).toBeNull();
  // Numeric text is trimmed but stays a string.
  expect([Infinity, ' 7 ', 7].map(normalizeNullableNumberOrString)).toEqual([null, '7', 7]);
});

// Without sizes the number of records serves as the only size, except that no records give an
// empty list and not `[0]`.
it.each([
  [3, [2, 'x', -1], [2]],
  [3, undefined, [3]],
  [0, [], []],
])('%i records with sizes %j give the sizes %j', (count, sizes, expected) =>
  expect(normalizeTendataRecordSize(Array.from({ length: count }), sizes)).toEqual(expected),
);

// A given company name wins. Otherwise the records are searched in order, so the exporter of the
// first comes before the importer of the second.
it.each([
  [' Acme ', [{ importer: 'Other' }], 'Acme'],
  [undefined, [{ importer: ' ', exporter: ' 宁波远航 ' }, { importer: 'Later' }], '宁波远航'],
  [undefined, [{}], '该公司'],
  [undefined, [], '该公司'],
])('company %j with records %j is %s', (company_name, record, expected) =>
  expect(resolveTendataCompanyName({ record, ...(company_name ? { company_name } : {}) })).toBe(expected),
);
