import type { ReactNode } from 'react';
import { AiGlowButton } from '../../parts/AiGlowButton';
import styles from './overview.module.css';

interface OverviewSectionProps {
  title: string;
  subtitle?: string;
  /** Rendered at the right of the title. */
  action?: ReactNode;
  children: ReactNode;
}

/** A titled section of a company's overview. */
export const OverviewSection = ({ title, subtitle = '', action, children }: OverviewSectionProps) => (
  <section className={styles.section} aria-label={title}>
    <header>
      <h3>{title}</h3>
      {subtitle.trim() ? <small>{subtitle.trim()}</small> : null}
      <span className={styles.action}>{action}</span>
    </header>
    {children}
  </section>
);
export const OverviewEmptyText = ({ text }: { text: string }) => <p className={styles.empty}>{text}</p>;

const OVERVIEW_REVISE_DISABLED_TOOLTIP = '需在审批进入触达池后才能进行AI修改';
export interface ReviseProps {
  /** Omit to hide the button. */
  onRevise?: (() => void) | undefined;
  reviseDisabled?: boolean | undefined;
}
export const ReviseButton = ({ onRevise, reviseDisabled = false }: ReviseProps) =>
  onRevise ? (
    <AiGlowButton
      label="AI修改"
      onPress={onRevise}
      disabled={reviseDisabled}
      disabledTooltip={OVERVIEW_REVISE_DISABLED_TOOLTIP}
    />
  ) : null;
