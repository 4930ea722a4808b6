import { OutreachBackToWorkbenchButton } from '../parts/OutreachBackToWorkbenchButton';
import styles from './view-title.module.css';

/** How each view of the results begins, so that nothing moves when one follows the other. */
export const ViewTitle = ({ children, onBack }: { children: string; onBack: () => void }) => (
  <div className={styles.title}>
    <h2>{children}</h2>
    <OutreachBackToWorkbenchButton onPress={onBack} />
  </div>
);
