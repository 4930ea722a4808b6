import type { MoveProps } from './CompanyMoveToGroupModal';
import styles from './dialogs.module.css';

/** The assistants' pools, one of which the company can join. */
export const MoveToPool = (_: MoveProps) => (
  <section>
    <h3 className={styles.title}>智能触达池</h3>
    <p className={styles.none}>加入触达池还在准备中，暂时不能使用。</p>
  </section>
);
