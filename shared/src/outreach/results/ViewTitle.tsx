import { OutreachBackToWorkbenchButton } from '../parts/OutreachBackToWorkbenchButton';
import styles from './view-title.module.css';

/** The common title row of the result tabs, so that it does not move when the user switches tabs. */
export const ViewTitle = ({ children, onBack }: { children: string; onBack: () => void }) => (
  <div className={styles.title}>
    <h2>{children}</h2>
    <OutreachBackToWorkbenchButton onPress={onBack} />
  </div>
);
