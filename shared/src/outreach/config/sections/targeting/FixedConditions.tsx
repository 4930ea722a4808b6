import { useEffect, useMemo } from 'react';
import { loadedData } from '@/core/reading';
import { GeneralFormField } from '@/design/controls/field';
import { LoadFailure } from '@/design/controls/loading';
import { GeneralMultiSelect } from '@/design/controls/select';
import type { ProspectCompany } from '@/prospects/data/company';
import { collectCountryOptions, countryChoices } from '@/prospects/data/countries';
import { refreshOnGroupChange } from '@/prospects/rules/group-counts';
import { toggleItem } from '@/platform/toggle-item';
import type { OutreachTargeting } from '../../../model/form';
import { OUTREACH_CONTACT_REQUIREMENT_OPTIONS } from '../../../model/targeting';
import { ChoiceChips } from '../../parts/ChoiceChips';
import { useActiveProspects } from '../prospects/use-active-prospects';
import { collectCompanyTypeOptions } from './company-types';

const NO_COMPANIES: readonly ProspectCompany[] = [];

interface FixedConditionsProps {
  targeting: OutreachTargeting;
  seaGroupId: number | null;
  /** Without a group, offers the values of all companies instead of none. */
  offersAllWithoutGroup: boolean;
  readOnly: boolean;
  onChange: (change: Partial<OutreachTargeting>) => void;
}

/** Filters by country, company type and contacts. Offers the values found in the group. */
export function FixedConditions(props: FixedConditionsProps) {
  const { targeting, seaGroupId, offersAllWithoutGroup, readOnly, onChange } = props;
  const { countries, company_types, contact_requirements } = targeting;
  const prospects = useActiveProspects(seaGroupId || offersAllWithoutGroup ? { seaGroupId } : null);
  const { failure, retry } = prospects;
  const companies = loadedData(prospects) ?? NO_COMPANIES;
  // Reload when companies join or leave a group.
  useEffect(() => refreshOnGroupChange(retry), [retry]);
  // Includes the selected countries, which would otherwise be displayed as codes.
  const countryOptions = useMemo(
    () => countryChoices([...collectCountryOptions(companies).map(({ value }) => value), ...countries]),
    [companies, countries],
  );
  const typeOptions = useMemo(() => collectCompanyTypeOptions(companies), [companies]);
  return (
    <>
      {failure ? <LoadFailure text="潜客加载失败，暂时无法列出可选条件" onRetry={retry} /> : null}
      <GeneralFormField
        label="国家/地区"
        readOnly={readOnly}
        helperText="不选择表示无特殊要求，公海中任何国家/地区的客户都可以进入触达流程。"
      >
        <GeneralMultiSelect
          value={countries}
          options={countryOptions}
          placeholder="选择国家/地区，可多选"
          readOnly={readOnly}
          onChange={(value) => onChange({ countries: value })}
        />
      </GeneralFormField>
      <GeneralFormField
        label="公司类型"
        readOnly={readOnly}
        helperText="不选择表示无特殊要求，公海中任何类型的客户都可以进入触达流程。"
      >
        <GeneralMultiSelect
          value={company_types}
          options={typeOptions}
          placeholder="选择公司类型，可多选"
          readOnly={readOnly}
          onChange={(value) => onChange({ company_types: value })}
        />
      </GeneralFormField>
      <GeneralFormField
        label="联系人要求"
        readOnly={readOnly}
        helperText="不选择表示无特殊要求，公海中无论联系人情况如何都可进入触达流程。"
      >
        <ChoiceChips
          choices={OUTREACH_CONTACT_REQUIREMENT_OPTIONS}
          chosen={contact_requirements}
          disabled={readOnly}
          onPress={(value) => onChange({ contact_requirements: toggleItem(contact_requirements, value) })}
        />
      </GeneralFormField>
    </>
  );
}
