import { hexColorToRgba } from '../../rules/tags';
import styles from './sections.module.css';

interface ColorBarProps {
  color: string | null | undefined;
  /** Below others that have a colour: without one the names still begin in one column. */
  keepsRoom?: boolean | undefined;
}

/** Marks a tag of the system with its colour; nothing for a tag without one. */
export const ColorBar = ({ color, keepsRoom = false }: ColorBarProps) => {
  const background = color?.trim() ? hexColorToRgba(color, 1) : undefined;
  return background || keepsRoom ? <i className={styles.bar} style={{ background }} aria-hidden /> : null;
};
