/*
 * Renders the heading block of a page, with optional label, subtitle and actions around the title.
 * The title is an `h1`, whereas `KbCardHeader` uses `h2` for the level below.
 */
import type { CSSProperties, ReactNode } from 'react';
import styles from './kit.module.css';

interface KbPageHeadProps {
  /** Small label above the title. */
  eyebrow?: string;
  title: string;
  subtitle?: string;
  actions?: ReactNode;
  /**
   * Applies to the `h1` only.
   */
  titleStyle?: CSSProperties;
}
export const KbPageHead = ({ eyebrow, title, subtitle, actions, titleStyle }: KbPageHeadProps) => (
  <header className={styles['pageHead']}>
    <div>
      {eyebrow ? <p className={styles['eyebrow']}>{eyebrow}</p> : null}
      <h1 style={titleStyle}>{title}</h1>
      {subtitle ? <p>{subtitle}</p> : null}
    </div>
    {actions ? <div className={styles['actions']}>{actions}</div> : null}
  </header>
);
