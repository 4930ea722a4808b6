import { Funnel, Sparkles } from 'lucide-react';
import type { OutreachTargeting } from '../../model/form';
import { ChoiceChips, type Choice } from './ChoiceChips';

export const TARGETING_MODES: readonly Choice<OutreachTargeting['mode']>[] = [
  { value: 'fixed', label: '固定条件筛选', Icon: Funnel },
  { value: 'profile', label: '描述画像筛选', Icon: Sparkles },
];

interface TargetingModeSwitchProps {
  /** Undefined if none is selected. */
  mode: OutreachTargeting['mode'] | undefined;
  disabled?: boolean;
  onChange: (mode: OutreachTargeting['mode']) => void;
}

/** Selects whether companies are filtered by fixed conditions or by a description. */
export const TargetingModeSwitch = ({ mode, disabled = false, onChange }: TargetingModeSwitchProps) => (
  <ChoiceChips
    single
    tall
    label="筛选方式"
    choices={TARGETING_MODES}
    chosen={mode ? [mode] : []}
    disabled={disabled}
    onPress={onChange}
  />
);
