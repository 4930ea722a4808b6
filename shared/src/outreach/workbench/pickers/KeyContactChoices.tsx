import { CONTACT_CHANNEL_FILTER_OPTIONS, CONTACT_MINING_FILTER_OPTIONS } from '@/prospects/filter/options';
import { ChipChoices } from '@/prospects/filter/sections/ChipChoices';
import { SubSection } from '@/prospects/filter/sections/SubSection';

interface KeyContactFilter {
  contactMining: string[];
  contactChannels: string[];
}
interface KeyContactChoicesProps {
  filter: KeyContactFilter;
  onChange: (changed: Partial<KeyContactFilter>) => void;
}

/** Conditions for a company's contacts. */
export const KeyContactChoices = ({ filter, onChange }: KeyContactChoicesProps) => (
  <>
    <SubSection title="挖掘状态">
      <ChipChoices
        label="挖掘状态"
        choices={CONTACT_MINING_FILTER_OPTIONS}
        chosen={filter.contactMining}
        onChange={(contactMining) => onChange({ contactMining })}
      />
    </SubSection>
    <SubSection title="联系方式">
      <ChipChoices
        label="联系方式"
        choices={CONTACT_CHANNEL_FILTER_OPTIONS}
        chosen={filter.contactChannels}
        onChange={(contactChannels) => onChange({ contactChannels })}
      />
    </SubSection>
  </>
);
