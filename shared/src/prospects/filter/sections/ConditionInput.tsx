import { useMemo } from 'react';
import { GeneralTextInput } from '@/design/controls/field';
import { GeneralMultiSelect } from '@/design/controls/select';
import type { Choice, Condition } from '../condition';
import type { ProspectAdvancedFilter, FilterField } from '../model';
import type { FilterSources } from '../props';
import { ChipChoices } from './ChipChoices';

interface ConditionInputProps {
  condition: Condition;
  value: ProspectAdvancedFilter[FilterField];
  sources: FilterSources;
  onChange: (value: unknown) => void;
}

/** A text or the choices of one condition. */
export function ConditionInput({ condition, value, sources, onChange }: ConditionInputProps) {
  const { title, control } = condition;
  const { filterOptionCompanies, availableTags, seaGroups } = sources;
  const options = useMemo(
    () => condition.options?.({ filterOptionCompanies, availableTags, seaGroups }) ?? [],
    [condition, filterOptionCompanies, availableTags, seaGroups],
  );
  if (!Array.isArray(value))
    return (
      <GeneralTextInput
        value={String(value)}
        onChangeText={onChange}
        placeholder={`输入关键词搜索${title}…`}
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

/** A saved filter may contain a country without companies. */
function withMissing(options: readonly Choice[], chosen: readonly string[], { labelOf = String }: Condition) {
  const known = options.map(({ value, label }) => ({ value: String(value), label }));
  const missing = chosen.filter((one) => !known.some(({ value }) => value === one));
  return [...known, ...missing.map((value) => ({ value, label: labelOf(value) }))];
}
