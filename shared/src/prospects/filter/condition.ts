import { normalizeForSearch } from '@/platform/normalize-for-search';
import { formatUtcToLocal } from '@/platform/time/format-timestamp';
import type { ProspectCompany } from '../data/company';
import type { ProspectFilterCriteria } from '../data/tag';
import type { FilterSources } from './props';

/** The building blocks of `conditions.ts`. */

type FilterValue = string | string[] | number[] | boolean;

export interface Choice {
  value: string | number;
  label: string;
  colorBar?: string | null | undefined;
}

export interface Condition<Value extends FilterValue = FilterValue> {
  /** Its input in the dialog, which has none for a switch. Each end of a range is a condition. */
  control: 'keyword' | 'select' | 'buttons' | 'range' | 'switch';
  /** Heading in the dialog. Neighbours with the same title share a section. */
  title: string;
  /** Heading within a shared section. */
  part?: string;
  /** The value of an inactive condition. */
  emptyValue: Value;
  /** Returns the test for companies. Called only for active conditions. */
  test(value: Value): (company: ProspectCompany) => boolean;
  /** What can be chosen, from the companies, tags and groups at hand. */
  options?(sources: FilterSources): readonly Choice[];
  /** Shown if there is nothing to choose. */
  noOptions?: string;
  /** The label of a chosen value that is no longer among the options. */
  labelOf?(value: string): string;
  /** Hides the section in the dialog. */
  isHidden?(sources: FilterSources): boolean;
  /** How a saved filter stores it. Without this it cannot be saved, and the dialogs say so. */
  saved?: Saved<Value>;
  /** Suggests a name for a new saved filter. The lowest rank that returns one is used. */
  suggestedName?: { rank: number; of(value: Value, filter: object): string | undefined };
  /** Shows it as a chip above the list, in the order of the ranks. Primary ones are visible even if inactive. */
  chip?: { rank: number; label?: string; isPrimary?: true };
}

interface Saved<Value> {
  field: keyof ProspectFilterCriteria;
  /** Reads what the service has stored; invalid entries are dropped. */
  read(saved: unknown): Value;
  write(value: Value): string | readonly (string | number)[];
}

const textOf = (value: unknown): string =>
  typeof value === 'string' || typeof value === 'number' ? String(value).trim() : '';
export const textsOf = (value: unknown): string[] =>
  Array.isArray(value) ? value.map(textOf).filter((text) => text !== '') : [];

export const savedText = (field: keyof ProspectFilterCriteria): Saved<string> => ({
  field,
  read: textOf,
  write: (text) => text.trim(),
});
export const savedIds = (field: keyof ProspectFilterCriteria): Saved<number[]> => ({
  field,
  read: (saved) => (Array.isArray(saved) ? saved.filter((entry) => typeof entry === 'number') : []),
  write: (ids) => ids,
});
/** Stores the values of these options. The service may write them in capitals, or use other names. */
export const savedOptions = (
  field: keyof ProspectFilterCriteria,
  options: readonly { value: string }[],
  serviceNames: Readonly<Record<string, string>> = {},
): Saved<string[]> => {
  const nameOf = (value: string) => serviceNames[value] ?? value;
  return {
    field,
    read: (saved) =>
      textsOf(saved).flatMap(
        (name) =>
          options.find(({ value }) => nameOf(value).toLowerCase() === name.toLowerCase())?.value ?? [],
      ),
    write: (values) => values.map(nameOf),
  };
};

type Details<Value extends FilterValue> = Omit<Condition<Value>, 'control' | 'emptyValue' | 'test'>;
type GetValue<Value> = (company: ProspectCompany) => Value | null | undefined;

export const keyword = (valueOf: GetValue<string>, details: Details<string>): Condition<string> => ({
  control: 'keyword',
  emptyValue: '',
  test(text) {
    const wanted = normalizeForSearch(text);
    return (company) => normalizeForSearch(valueOf(company)).includes(wanted);
  },
  ...details,
});

/** The company has one of the chosen values. */
export const choices = (
  valueOf: GetValue<string>,
  details: Details<string[]> & Partial<Pick<Condition, 'control'>>,
): Condition<string[]> => ({
  control: 'buttons',
  emptyValue: [],
  test: (chosen) => (company) => chosen.includes(valueOf(company) ?? ''),
  ...details,
});

const dayOf = (text: unknown): string => (/^\d{4}-\d\d-\d\d$/.test(textOf(text)) ? textOf(text) : '');

/** The first and last day of a date range, both inclusive, as local dates like "2026-03-07". The column is in UTC. */
export function dateRange<Name extends string>(
  name: Name,
  { title, column, nameRank }: { title: string; column: 'created_at' | 'updated_at'; nameRank: number },
): Record<`${Name}From` | `${Name}To`, Condition<string>> {
  const end = (
    side: 'from' | 'to',
    isInside: (day: string, limit: string) => boolean,
  ): Condition<string> => ({
    control: 'range',
    title,
    emptyValue: '',
    test: (limit) => (company) => {
      const day = formatUtcToLocal(company[column], 'yyyy-mm-dd');
      return day !== '' && isInside(day, limit.trim());
    },
    saved: { field: `${column}_${side}`, read: dayOf, write: dayOf },
    suggestedName: {
      rank: nameRank,
      of(_, filter) {
        const [from, to] = ['From', 'To'].map((which) => textOf(Reflect.get(filter, name + which)) || '不限');
        return `${title} ${from} ~ ${to}`;
      },
    },
  });
  return {
    [`${name}From`]: end('from', (day, first) => day >= first),
    [`${name}To`]: end('to', (day, last) => day <= last),
  } as Record<`${Name}From` | `${Name}To`, Condition<string>>;
}
