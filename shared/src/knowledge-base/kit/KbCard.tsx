/*
 * Lays out a framed section and, separately, a header with title and actions to put inside it. The
 * card doesn't add the header itself, so callers compose the two.
 */
import type { CSSProperties, ReactNode } from 'react';
import { classes } from '@/design/controls/style';
import styles from './kit.module.css';

interface KbCardProps {
  children: ReactNode;
  /** Adds a padding of 20px; otherwise the content reaches the edges. */
  padded?: boolean;
  style?: CSSProperties;
  testID?: string;
}
export const KbCard = ({ children, padded = false, style, testID }: KbCardProps) => (
  <section className={classes(styles['card'], padded && styles['padded'])} style={style} data-testid={testID}>
    {children}
  </section>
);

interface KbCardHeaderProps {
  title: string;
  subtitle?: string;
  actions?: ReactNode;
}
/**
 * The subtitle and the actions leave no empty element behind when they are missing.
 */
export const KbCardHeader = ({ title, subtitle, actions }: KbCardHeaderProps) => (
  <header className={styles['cardHead']}>
    <div>
      <h2>{title}</h2>
      {subtitle ? <p>{subtitle}</p> : null}
    </div>
    {actions ? <div className={styles['actions']}>{actions}</div> : null}
  </header>
);
