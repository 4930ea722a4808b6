/** An option of the select for sending accounts. */
export interface OutreachAccountOption {
  id: number;
  label: string;
  /** Only "OK" accounts can be selected. */
  status: string;
  occupiedByAgentName?: string | null;
}
export interface OutreachAccountSelectProps {
  value: number | null;
  options: readonly OutreachAccountOption[];
  onChange: (id: number | null) => void;
  placeholder: string;
  locked?: boolean;
  readOnly?: boolean;
  hasError?: boolean;
  emptyLabel?: string;
  footerAction?: { label: string; onPress: () => void };
}
export interface OutreachAvatarPickerModalProps {
  selectedAvatarId: string | null;
  onSelect: (id: string) => void;
  onClose: () => void;
}
