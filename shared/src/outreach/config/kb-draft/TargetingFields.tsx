import { GeneralChipAddInput } from '@/design/controls/chips';
import { GeneralFormField, GeneralTextInput } from '@/design/controls/field';
import { pasteCells } from '@/design/controls/input/paste-as';
import { GeneralMultiSelect } from '@/design/controls/select';
import { toggleItem } from '@/platform/toggle-item';
import { countryChoices } from '@/prospects/data/countries';
import { OUTREACH_CONTACT_REQUIREMENT_OPTIONS } from '../../model/targeting';
import { ChoiceChips } from '../parts/ChoiceChips';
import { TargetingModeSwitch } from '../parts/TargetingModeSwitch';
import { allCountryChoices } from '../sections/targeting/country-choices';
import type { DraftSettingName, DraftSettings } from './draft-settings';

interface TargetingFieldsProps {
  settings: DraftSettings;
  /** The settings to show. */
  names: readonly DraftSettingName[];
  /** Without it the fields are read-only. */
  onChange?: (change: Partial<DraftSettings>) => void;
}

/** Which companies an assistant writes to. */
export function TargetingFields({ settings, names, onChange }: TargetingFieldsProps) {
  const readOnly = !onChange;
  const { countries, company_types, contact_requirements } = settings;
  const addCompanyTypes = (types: readonly string[]) =>
    onChange?.({ company_types: [...new Set([...company_types, ...types])] });
  return (
    <>
      {names.includes('mode') ? (
        <GeneralFormField label="筛选方式" readOnly={readOnly}>
          <TargetingModeSwitch
            mode={settings.mode}
            disabled={readOnly}
            onChange={(mode) => onChange?.({ mode })}
          />
        </GeneralFormField>
      ) : null}
      {names.includes('target_profile_description') ? (
        <GeneralFormField label="触达池画像" readOnly={readOnly}>
          <GeneralTextInput
            value={settings.target_profile_description}
            placeholder="填写触达池画像"
            readOnly={readOnly}
            onChangeText={(target_profile_description) => onChange?.({ target_profile_description })}
            multiline
            autoGrow
            numberOfLines={4}
            minHeight={96}
            maxHeight={240}
          />
        </GeneralFormField>
      ) : null}
      {names.includes('countries') ? (
        <GeneralFormField label="国家/地区" readOnly={readOnly}>
          {/* Countries are stored as codes, so free text would match no company. */}
          <GeneralMultiSelect
            value={countries}
            options={readOnly ? countryChoices(countries) : allCountryChoices()}
            placeholder={readOnly ? '—' : '添加国家/地区'}
            readOnly={readOnly}
            onChange={(values) => onChange?.({ countries: values })}
          />
        </GeneralFormField>
      ) : null}
      {names.includes('company_types') ? (
        <GeneralFormField label="公司类型" readOnly={readOnly}>
          <div onPaste={readOnly ? undefined : pasteCells(addCompanyTypes)}>
            <GeneralChipAddInput
              values={company_types}
              placeholder="添加公司类型"
              hint={null}
              readOnly={readOnly}
              onAdd={(type) => addCompanyTypes([type])}
              onRemove={(type) => onChange?.({ company_types: company_types.filter((one) => one !== type) })}
            />
          </div>
        </GeneralFormField>
      ) : null}
      {names.includes('contact_requirements') ? (
        <GeneralFormField label="联系人要求" readOnly={readOnly}>
          <ChoiceChips
            choices={OUTREACH_CONTACT_REQUIREMENT_OPTIONS}
            chosen={contact_requirements}
            disabled={readOnly}
            onPress={(requirement) =>
              onChange?.({ contact_requirements: toggleItem(contact_requirements, requirement) })
            }
          />
        </GeneralFormField>
      ) : null}
    </>
  );
}
