import { hexColorToRgba } from '../../rules/tags';
import styles from './sections.module.css';

/** Marks a tag of the system with its colour; nothing for a tag without one. */
export const ColorBar = ({ color }: { color: string | null | undefined }) =>
  color?.trim() ? (
    <i className={styles.bar} style={{ background: hexColorToRgba(color, 1) }} aria-hidden />
  ) : null;
