import { formatCount } from '@/platform/format-count';
import type { ProspectSeaGroup } from '@/prospects/data/sea-group';
import { ChoiceChips } from '../../parts/ChoiceChips';

interface OutreachSeaGroupChipSelectorProps {
  groups: readonly ProspectSeaGroup[];
  selectedIds: readonly number[];
  onSelect: (id: number) => void;
  disabled?: boolean;
}

/** Groups with their number of companies; the caller handles the selection. */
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
