import styles from './adjusting-line.module.css';

/** Shown in a card while its plan is being created. */
export const OutreachPoolAdjustingLine = () => (
  <p className={styles.line}>
    <span>小助手调整规划中</span>
    <i aria-hidden>.</i>
    <i aria-hidden>.</i>
    <i aria-hidden>.</i>
  </p>
);
