import { useMemo } from 'react';
import { GeneralFormField, GeneralTextInput } from '@/design/controls/field';
import { GeneralMultiSelect } from '@/design/controls/select';
import { getCountryDisplayName, type FilterOption } from '../../data/countries';
import { filterCompanyAssignableTags } from '../../rules/tags';
import { collectEmployeeSizeOptions } from '../apply';
import {
  BACKGROUND_CHECK_FILTER_OPTIONS,
  OUTREACH_RETURN_FILTER_OPTIONS,
  PRIORITY_FILTER_OPTIONS,
  UNGROUPED_SEA_FILTER_ID,
  type ProspectAdvancedFilter,
} from '../model';
import type { FilterSources } from '../props';
import { ChipChoices } from './ChipChoices';
import { DateRangeRow } from './DateRangeRow';
import { KeyContactChoices } from './KeyContactChoices';
import styles from './sections.module.css';
import { TagChoices } from './TagChoices';

interface ProspectFilterSectionsProps extends FilterSources {
  filter: ProspectAdvancedFilter;
  onChange: (changed: Partial<ProspectAdvancedFilter>) => void;
  countries: readonly FilterOption[];
}

const DATES = [
  ['发现时间', 'discoveredFrom', 'discoveredTo'],
  ['更新时间', 'updatedFrom', 'updatedTo'],
] as const;
const KEYWORDS = [
  ['公司名称', 'companyNameKeyword'],
  ['核心产业', 'industryKeyword'],
] as const;
const STATES = [
  ['跟进等级', 'priorities', PRIORITY_FILTER_OPTIONS],
  ['是否背调', 'backgroundChecks', BACKGROUND_CHECK_FILTER_OPTIONS],
  ['是否退回公海', 'outreachReturns', OUTREACH_RETURN_FILTER_OPTIONS],
] as const;
const NOTHING: readonly never[] = [];

/** All conditions of the prospect filter. */
export function ProspectFilterSections(props: ProspectFilterSectionsProps) {
  const { filter, onChange, countries } = props;
  const { filterOptionCompanies = NOTHING, availableTags = NOTHING, seaGroups = NOTHING } = props;
  const sizes = useMemo(() => collectEmployeeSizeOptions(filterOptionCompanies), [filterOptionCompanies]);
  const tags = useMemo(() => filterCompanyAssignableTags(availableTags), [availableTags]);
  // A saved filter may contain a country without companies.
  const missing = filter.countryCodes.filter((code) => !countries.some(({ value }) => value === code));
  const selects = [
    [
      '国家/地区',
      'countryCodes',
      [...countries, ...missing.map((value) => ({ value, label: getCountryDisplayName(value) }))],
    ],
    ['企业规模', 'employeeSizes', sizes],
  ] as const;
  const groups = [
    ...seaGroups.map(({ id, name }) => ({ value: id, label: name })),
    { value: UNGROUPED_SEA_FILTER_ID, label: '未分组' },
  ];
  return (
    <div className={styles.sections}>
      {DATES.map(([title, from, to]) => (
        <GeneralFormField key={title} label={title}>
          <DateRangeRow
            from={filter[from]}
            to={filter[to]}
            onChangeFrom={(day) => onChange({ [from]: day })}
            onChangeTo={(day) => onChange({ [to]: day })}
          />
        </GeneralFormField>
      ))}
      {KEYWORDS.map(([title, field]) => (
        <GeneralFormField key={title} label={title}>
          <GeneralTextInput
            value={filter[field]}
            onChangeText={(text) => onChange({ [field]: text })}
            placeholder={`输入关键词搜索${title}…`}
          />
        </GeneralFormField>
      ))}
      {selects.map(([title, field, options]) => (
        <GeneralFormField key={title} label={title}>
          <GeneralMultiSelect
            value={filter[field]}
            options={options}
            onChange={(chosen) => onChange({ [field]: chosen })}
            placeholder={`选择${title}，可多选`}
          />
        </GeneralFormField>
      ))}
      {STATES.map(([title, field, choices]) => (
        <GeneralFormField key={title} label={title}>
          <ChipChoices
            label={title}
            choices={choices}
            chosen={filter[field]}
            onChange={(chosen) => onChange({ [field]: chosen })}
          />
        </GeneralFormField>
      ))}
      <GeneralFormField label="标签">
        <TagChoices tags={tags} chosen={filter.tagIds} onChange={(tagIds) => onChange({ tagIds })} />
      </GeneralFormField>
      {seaGroups.length ? (
        <GeneralFormField label="分组">
          <ChipChoices
            label="分组"
            choices={groups}
            chosen={filter.seaGroupIds}
            onChange={(seaGroupIds) => onChange({ seaGroupIds })}
          />
        </GeneralFormField>
      ) : null}
      <GeneralFormField label="关键联系人">
        <KeyContactChoices filter={filter} onChange={onChange} />
      </GeneralFormField>
    </div>
  );
}
