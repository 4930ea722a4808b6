import { GeneralChipAddInput } from '@/design/controls/chips';
import { GeneralTextInput } from '@/design/controls/field';
import { pasteCells } from '@/design/controls/input/paste-as';
import { GeneralMultiSelect } from '@/design/controls/select';
import { toggleItem } from '@/platform/toggle-item';
import { OUTREACH_CONTACT_REQUIREMENT_OPTIONS } from '../../model/targeting';
import { ChoiceChips } from '../parts/ChoiceChips';
import { TargetingModeSwitch } from '../parts/TargetingModeSwitch';
import { countryChoices } from '@/prospects/data/countries';
import { allCountryChoices } from '../sections/targeting/country-choices';
import {
  COUNTRIES_PATH,
  PROFILE_PATH,
  REQUIREMENTS_PATH,
  type KbPreviewField,
  type KbValue,
} from './compare';
import { normalizeChipList, modes, NO_VALUE, requirements } from './labels';

const LONG_TEXT = 40;

interface FieldControlProps {
  field: Pick<KbPreviewField, 'key' | 'label' | 'kind'>;
  value: KbValue;
  /** Omit for a read-only value. */
  onChange?: ((value: KbValue) => void) | undefined;
}

interface ContactRequirementChipsProps extends Pick<FieldControlProps, 'onChange'> {
  /** Labels of the selected requirements. */
  chips: readonly string[];
}
function ContactRequirementChips({ chips, onChange }: ContactRequirementChipsProps) {
  const chosen = chips.map(requirements.toValue);
  return (
    <ChoiceChips
      choices={OUTREACH_CONTACT_REQUIREMENT_OPTIONS}
      chosen={chosen}
      disabled={!onChange}
      onPress={(requirement) => onChange?.(toggleItem(chosen, requirement).map(requirements.toLabel))}
    />
  );
}

/** Shows or edits one compared value. */
export function FieldControl({ field: { key, label, kind }, value, onChange }: FieldControlProps) {
  const readOnly = !onChange;
  const change = (next: KbValue) => onChange?.(next);
  if (kind === 'mode')
    return (
      <TargetingModeSwitch
        mode={modes.toValue(String(value) || 'fixed')}
        disabled={readOnly}
        onChange={(mode) => change(modes.toLabel(mode))}
      />
    );
  if (kind === 'text') {
    const text = typeof value === 'string' ? value : value.join('\n');
    const isLong = key === PROFILE_PATH || text.length > LONG_TEXT;
    return (
      <GeneralTextInput
        value={text === NO_VALUE ? '' : text}
        placeholder={`填写${label}`}
        readOnly={readOnly}
        onChangeText={change}
        maxHeight={240}
        {...(isLong && { multiline: true, autoGrow: true, numberOfLines: 4, minHeight: 96 })}
      />
    );
  }
  const chips = normalizeChipList(value);
  if (key === REQUIREMENTS_PATH) return <ContactRequirementChips chips={chips} onChange={onChange} />;
  // Countries are stored as codes, so free text would match no company.
  if (key === COUNTRIES_PATH)
    return (
      <GeneralMultiSelect
        value={chips}
        options={readOnly ? countryChoices(chips) : allCountryChoices()}
        placeholder={readOnly ? NO_VALUE : `添加${label}`}
        readOnly={readOnly}
        onChange={change}
      />
    );
  const add = (texts: readonly string[]) => change([...new Set([...chips, ...texts])]);
  return (
    <div onPaste={readOnly ? undefined : pasteCells(add)}>
      <GeneralChipAddInput
        values={chips}
        placeholder={`添加${label}`}
        hint={null}
        readOnly={readOnly}
        onAdd={(text) => add([text])}
        onRemove={(text) => change(chips.filter((chip) => chip !== text))}
      />
    </div>
  );
}
