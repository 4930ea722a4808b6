import { ColorBar } from './ColorBar';
import styles from './sections.module.css';

interface FilterChipProps {
  label: string;
  selected: boolean;
  colorBar?: string | null | undefined;
  onPress: () => void;
}

/** An option that can be switched on or off. */
export const FilterChip = ({ label, selected, colorBar, onPress }: FilterChipProps) => (
  <button type="button" className={styles.chip} aria-pressed={selected} title={label} onClick={onPress}>
    <ColorBar color={colorBar} />
    <span className={styles.name}>{label}</span>
  </button>
);
