import { hexColorToRgba } from '../../rules/tags';
import styles from './sections.module.css';

interface ColorBarProps {
  color: string | null | undefined;
  /** Reserves the space without a colour, to align the names in a list. */
  reservesSpace?: boolean | undefined;
}

/** The colour of a system tag; empty for other tags. */
export const ColorBar = ({ color, reservesSpace = false }: ColorBarProps) => {
  const background = color?.trim() ? hexColorToRgba(color, 1) : undefined;
  return background || reservesSpace ? <i className={styles.bar} style={{ background }} aria-hidden /> : null;
};
