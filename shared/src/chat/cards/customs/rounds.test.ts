import { expect, test } from 'vitest';
import { normalizeTendataRecord } from '@/conversation/results/customs-record';
import { splitTendataRecordsByRound } from './rounds';

const records = (count: number) => Array.from({ length: count }, (_, index) => ({ id: index + 1 }));

test.each([
  [5, [3, 0, 2], ['3/3', '0/0', '2/2']],
  [3, [3, 2], ['3/3', '0/2 awaited']],
  [5, [2], ['2/2', '3/3']],
  [4, [3, 2], ['3/3', '1/2']],
  [4, undefined, ['4/4']],
  [0, undefined, []],
])('splits %i records with sizes %j', (count, sizes, rounds) => {
  const split = splitTendataRecordsByRound(records(count), sizes);
  const summary = split.map(
    ({ records: readable, size, awaitingRecords }) =>
      `${readable.length}/${size}${awaitingRecords ? ' awaited' : ''}`,
  );
  expect(summary).toEqual(rounds);
});

test.each([
  [
    {
      id: 42,
      role: ' exporter ',
      hsCode: '0101',
      goodsDesc: [' ', null, '纸盒 '],
      weight: Number.NaN,
      quantity: 0,
      sumOfUsd: '1,234',
    },
    {
      id: '42',
      role: 'exporter',
      hsCode: null,
      goodsDesc: ['纸盒'],
      weight: null,
      quantity: 0,
      sumOfUsd: '1,234',
    },
  ],
  [
    { id: 1, role: '' },
    { id: '1', role: 'importer', importer: null },
  ],
  [{ id: ' ' }, null],
  [{ id: 1, role: 'Importer' }, null],
  [{ id: 1, role: ' ' }, null],
  ['text', null],
])('normalises %j to %j', (raw, expected) => {
  const record = normalizeTendataRecord(raw);
  if (expected) expect(record).toMatchObject(expected);
  else expect(record).toBeNull();
});
