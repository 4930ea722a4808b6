import { useMemo, useState, type ReactNode } from 'react';
import { GeneralTextInput } from '@/design/controls/field';
import { GeneralMultiSelect } from '@/design/controls/select';
import { collectCountryOptions, getCountryDisplayName, type FilterOption } from '@/prospects/data/countries';
import type { ProspectTag } from '@/prospects/data/tag';
import { PRIORITY_FILTER_OPTIONS } from '@/prospects/filter/options';
import { collectEmployeeSizeOptions } from '@/prospects/rules/employee-sizes';
import { ChipChoices } from '@/prospects/filter/sections/ChipChoices';
import { DateRangeRow } from '@/prospects/filter/sections/DateRangeRow';
import { KeyContactChoices } from './KeyContactChoices';
import { SubSection } from '@/prospects/filter/sections/SubSection';
import { toggleItem } from '@/platform/toggle-item';
import { filterCompanyAssignableTags, sortTagsForDisplay } from '@/prospects/rules/tags';
import {
  POOL_ADVICE_FILTER_OPTIONS,
  POOL_MISSION_FILTER_OPTIONS,
  POOL_PROGRESS_FILTER_OPTIONS,
  POOL_STATUS_FILTER_OPTIONS,
  POOL_TODO_FILTER_OPTIONS,
  PROSPECT_LIFECYCLE_STATUS_OPTIONS,
  type OutreachPoolFilter,
} from '../model/pool-filter';
import { FilterSection } from './FilterSection';
import styles from './pickers.module.css';
import type { OutreachPoolFilterModalProps } from './props';

interface PoolFilterSectionsProps {
  filter: OutreachPoolFilter;
  onChange: (change: Partial<OutreachPoolFilter>) => void;
  members: OutreachPoolFilterModalProps['filterOptionMembers'];
  tags: readonly ProspectTag[];
}
type ListField = {
  [Key in keyof OutreachPoolFilter]: OutreachPoolFilter[Key] extends string[] ? Key : never;
}[keyof OutreachPoolFilter];

/** Adds selected values that no loaded company has any more, so that they can be deselected. */
const withSelected = (
  options: readonly FilterOption[],
  chosen: readonly string[],
  nameOf: (value: string) => string,
): FilterOption[] => [
  ...options,
  ...chosen
    .filter((value) => !options.some((option) => option.value === value))
    .map((value) => ({ value, label: nameOf(value) })),
];
/** Only country codes, since the service accepts nothing else. */
const collectPoolCountryOptions = (members: PoolFilterSectionsProps['members']): FilterOption[] =>
  collectCountryOptions(members).filter(({ value }) => /^[a-z]{2}$/.test(value));
const identity = (value: string) => value;

export function PoolFilterSections({ filter, onChange, members, tags }: PoolFilterSectionsProps) {
  const [collapsed, setCollapsed] = useState<readonly string[]>([]);
  const countries = useMemo(() => collectPoolCountryOptions(members), [members]);
  const sizes = useMemo(() => collectEmployeeSizeOptions(members), [members]);
  const shownTags = useMemo(() => sortTagsForDisplay(filterCompanyAssignableTags(tags)), [tags]);

  const section = (title: string, content: ReactNode) => (
    <FilterSection
      key={title}
      title={title}
      collapsed={collapsed.includes(title)}
      onToggle={() => setCollapsed(toggleItem(collapsed, title))}
    >
      {content}
    </FilterSection>
  );
  const chips = (label: string, field: ListField, choices: readonly FilterOption[]) => (
    <ChipChoices
      label={label}
      choices={choices}
      chosen={filter[field]}
      onChange={(chosen) => onChange({ [field]: chosen })}
    />
  );
  const subSection = (title: string, field: ListField, choices: readonly FilterOption[]) => (
    <SubSection title={title}>{chips(title, field, choices)}</SubSection>
  );
  const keyword = (title: string, field: 'companyNameKeyword' | 'industryKeyword') => (
    <GeneralTextInput
      value={filter[field]}
      onChangeText={(text) => onChange({ [field]: text })}
      placeholder={`输入关键词搜索${title}…`}
    />
  );
  const select = (title: string, field: ListField, options: readonly FilterOption[]) => (
    <GeneralMultiSelect
      value={filter[field]}
      options={options}
      onChange={(chosen) => onChange({ [field]: chosen })}
      placeholder={`选择${title}，可多选`}
    />
  );
  return (
    <div className={styles.sections}>
      {section('触达池状态', chips('触达池状态', 'poolStatuses', POOL_STATUS_FILTER_OPTIONS))}
      {section('触达建议', chips('触达建议', 'adviceStates', POOL_ADVICE_FILTER_OPTIONS))}
      {section(
        '触达池情况',
        <>
          {subSection('待办事项', 'todoStates', POOL_TODO_FILTER_OPTIONS)}
          {subSection('活跃任务', 'missionStates', POOL_MISSION_FILTER_OPTIONS)}
          {subSection('触达进度', 'progressStates', POOL_PROGRESS_FILTER_OPTIONS)}
        </>,
      )}
      {section(
        '加入触达池时间',
        <DateRangeRow
          from={filter.enrolledFrom}
          to={filter.enrolledTo}
          onChangeFrom={(enrolledFrom) => onChange({ enrolledFrom })}
          onChangeTo={(enrolledTo) => onChange({ enrolledTo })}
        />,
      )}
      {section('潜客状态', chips('潜客状态', 'prospectStatuses', PROSPECT_LIFECYCLE_STATUS_OPTIONS))}
      {section('公司名称 / 域名', keyword('公司名称或域名', 'companyNameKeyword'))}
      {section('核心产业', keyword('核心产业', 'industryKeyword'))}
      {section(
        '国家/地区',
        select(
          '国家/地区',
          'countryCodes',
          withSelected(countries, filter.countryCodes, getCountryDisplayName),
        ),
      )}
      {section(
        '企业规模',
        select('企业规模', 'employeeSizes', withSelected(sizes, filter.employeeSizes, identity)),
      )}
      {section('匹配度', chips('匹配度', 'priorities', PRIORITY_FILTER_OPTIONS))}
      {section(
        '标签',
        <ChipChoices
          label="标签"
          choices={shownTags.map(({ id, name, color }) => ({ value: id, label: name, colorBar: color }))}
          chosen={filter.tagIds}
          onChange={(tagIds) => onChange({ tagIds })}
          noOptions="暂无可用标签"
        />,
      )}
      {section('关键联系人', <KeyContactChoices filter={filter} onChange={onChange} />)}
    </div>
  );
}
