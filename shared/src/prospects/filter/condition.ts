import { normalizeForSearch } from '@/platform/normalize-for-search';
import { textOrEmpty } from '@/platform/read-value';
import { formatUtcToLocal } from '@/platform/time/format-timestamp';
import type { ProspectCompany } from '../data/company';
import type { ProspectFilterCriteria } from '../data/tag';
import type { FilterSources } from './props';

/** The building blocks of `conditions.ts`. */

/** The first and the last day, both inclusive, as local dates like "2026-03-07"; empty for no limit. */
interface DayRange {
  from: string;
  to: string;
}
type FilterValue = string | string[] | number[] | boolean | DayRange;

export interface Choice {
  value: string | number;
  label: string;
  /** The colour of a system tag. */
  colorBar?: string | null | undefined;
}

export interface Condition<Value extends FilterValue = FilterValue> {
  /** Its input in the dialog. A switch is not in the dialog, only among the chips. */
  control: 'keyword' | 'select' | 'buttons' | 'days' | 'switch';
  /** Heading in the dialog. Conditions with the same title share a section. */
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
  /** The label of a chosen value that is not among the options. */
  labelOf?(value: string): string;
  /** Hides the section in the dialog. */
  isHidden?(sources: FilterSources): boolean;
  /** How a saved filter stores it. Missing if the service has no field for it; the dialogs then say that it is not saved. */
  saved?: Saved<Value>;
  /** Suggests a name for a new saved filter. The lowest rank that returns one is used. */
  suggestedName?: { rank: number; of(value: Value): string | undefined };
  /**
   * Shows it as a chip above the list, in the order of the ranks: in wide lists if it is primary, in narrow ones if it is
   * active or a switch.
   */
  chip?: { rank: number; label?: string; isPrimary?: true };
}

type Field = keyof ProspectFilterCriteria;
interface Saved<Value> {
  /** Reads what the service has stored; invalid entries are dropped. */
  read(criteria: Readonly<Partial<Record<Field, unknown>>>): Value;
  /** Empty fields are not sent. */
  write(value: Value): ProspectFilterCriteria;
}

const textOf = (value: unknown): string => textOrEmpty(value).trim();
export const textsOf = (value: unknown): string[] =>
  Array.isArray(value) ? value.map(textOf).filter((text) => text !== '') : [];

/** Stores a condition in one field. */
export const savedIn = <Value>(
  field: Field,
  read: (stored: unknown) => Value,
  write: (value: Value) => string | readonly (string | number)[],
): Saved<Value> => ({
  read: (criteria) => read(criteria[field]),
  write: (value) => ({ [field]: write(value) }),
});
export const savedText = (field: Field): Saved<string> => savedIn(field, textOf, (text) => text.trim());
export const savedIds = (field: Field): Saved<number[]> =>
  savedIn(
    field,
    (stored) => (Array.isArray(stored) ? stored.filter((entry) => typeof entry === 'number') : []),
    (ids) => ids,
  );
/** Stores the values of these options. The service may write them in capitals, or use other names. */
export const savedOptions = (
  field: Field,
  options: readonly { value: string }[],
  serviceNames: Readonly<Record<string, string>> = {},
): Saved<string[]> => {
  const nameOf = (value: string) => serviceNames[value] ?? value;
  const find = (name: string) =>
    options.find(({ value }) => nameOf(value).toLowerCase() === name.toLowerCase())?.value ?? [];
  return savedIn(
    field,
    (stored) => textsOf(stored).flatMap(find),
    (values) => values.map(nameOf),
  );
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

const dayOf = (stored: unknown): string => (/^\d{4}-\d\d-\d\d$/.test(textOf(stored)) ? textOf(stored) : '');

/** The company was found or updated on one of these days. The column is in UTC. */
export const days = (
  column: 'created_at' | 'updated_at',
  { title, nameRank }: { title: string; nameRank: number },
): Condition<DayRange> => ({
  control: 'days',
  title,
  emptyValue: { from: '', to: '' },
  test:
    ({ from, to }) =>
    (company) => {
      const day = formatUtcToLocal(company[column], 'yyyy-mm-dd');
      return day !== '' && day >= from && (!to || day <= to);
    },
  saved: {
    read: (criteria) => ({ from: dayOf(criteria[`${column}_from`]), to: dayOf(criteria[`${column}_to`]) }),
    write: ({ from, to }) => ({ [`${column}_from`]: from, [`${column}_to`]: to }),
  },
  suggestedName: {
    rank: nameRank,
    of: ({ from, to }) => `${title} ${from || '不限'} ~ ${to || '不限'}`,
  },
});
