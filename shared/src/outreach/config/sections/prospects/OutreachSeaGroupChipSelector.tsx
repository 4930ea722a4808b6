import { formatCount } from '@/platform/format-count';
import type { ProspectSeaGroup } from '@/prospects/data/sea-group';
import { ChoiceChips } from '../../parts/ChoiceChips';

interface OutreachSeaGroupChipSelectorProps {
  groups: readonly ProspectSeaGroup[];
  selectedIds: readonly number[];
  onSelect: (id: number) => void;
  disabled?: boolean;
}

/** The user's groups with how many are in each; what a press means is the owner's. */
export const OutreachSeaGroupChipSelector = (props: OutreachSeaGroupChipSelectorProps) => (
  <ChoiceChips
    tall
    label="公海分组"
    choices={props.groups.map(({ id, name, member_count }) => ({
      value: id,
      label: typeof member_count === 'number' ? `${name} ${formatCount(member_count)}` : name,
    }))}
    chosen={props.selectedIds}
    disabled={props.disabled ?? false}
    onPress={props.onSelect}
  />
);
