import { columnOf, type Column } from '@/prospects/data/column-headings';
import type { Table } from './cells';

/** Number of rows searched for headings; titles and empty lines may precede them. */
const HEADING_ROWS = 10;

/**
 * The index of the heading row: the row with most known columns, among those that contain one of `named`.
 * Titles and column groups above it match fewer columns.
 */
export function findHeadingRow(table: Table, named: readonly Column[]): number {
  let [best, most] = [-1, 0];
  for (const [index, row] of table.slice(0, HEADING_ROWS).entries()) {
    const columns = new Set(row.flatMap((cell) => columnOf(cell) ?? []));
    if (columns.size <= most || !named.some((column) => columns.has(column))) continue;
    [best, most] = [index, columns.size];
  }
  return best;
}

/** Whether a row repeats the headings, as printed lists do on every page. */
export const isRepeated = (row: Table[number], headings: Table[number]): boolean =>
  row.every((cell, index) => !cell || cell === headings[index]);
