import { useMemo } from 'react';
import { GeneralTextInput } from '@/design/controls/field';
import { GeneralMultiSelect } from '@/design/controls/select';
import type { Choice, Condition } from '../condition';
import type { FilterField, ProspectAdvancedFilter } from '../model';
import type { FilterSources } from '../props';
import { ChipChoices } from './ChipChoices';
import { DateRangeRow } from './DateRangeRow';

interface ConditionInputProps {
  condition: Condition;
  value: ProspectAdvancedFilter[FilterField];
  sources: FilterSources;
  onChange: (value: unknown) => void;
}

/** The input of one condition. A switch has none: it is a chip above the list. */
export function ConditionInput({ condition, value, sources, onChange }: ConditionInputProps) {
  const { title, control } = condition;
  // `sources` is a new object in each render; its lists are not.
  const { filterOptionCompanies, availableTags, seaGroups } = sources;
  const options = useMemo(
    () => condition.options?.({ filterOptionCompanies, availableTags, seaGroups }) ?? [],
    [condition, filterOptionCompanies, availableTags, seaGroups],
  );
  if (typeof value === 'boolean') return null;
  if (typeof value === 'string')
    return <GeneralTextInput value={value} onChangeText={onChange} placeholder={`输入关键词搜索${title}…`} />;
  if (!Array.isArray(value))
    return (
      <DateRangeRow
        from={value.from}
        to={value.to}
        onChangeFrom={(from) => onChange({ ...value, from })}
        onChangeTo={(to) => onChange({ ...value, to })}
      />
    );
  if (control === 'select')
    return (
      <GeneralMultiSelect
        value={value.map(String)}
        options={withMissing(options, value.map(String), condition)}
        onChange={onChange}
        placeholder={`选择${title}，可多选`}
      />
    );
  return (
    <ChipChoices<string | number>
      label={condition.part ?? title}
      choices={options}
      chosen={value}
      onChange={onChange}
      noOptions={condition.noOptions}
    />
  );
}

/** Adds chosen values that are not among the options, such as a saved filter's country in which there are no companies now. */
function withMissing(options: readonly Choice[], chosen: readonly string[], { labelOf = String }: Condition) {
  const known = options.map(({ value, label }) => ({ value: String(value), label }));
  const missing = chosen.filter((one) => !known.some(({ value }) => value === one));
  return [...known, ...missing.map((value) => ({ value, label: labelOf(value) }))];
}
