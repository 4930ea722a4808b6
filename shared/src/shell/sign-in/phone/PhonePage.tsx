import type { ReactNode } from 'react';
import { GeneralMobileHeader } from '@/design/controls/phone';
import styles from './phone.module.css';

/** A phone-wide sign-in page with a back button. */
export const PhonePage = ({ onBack, children }: { onBack: () => void; children: ReactNode }) => (
  <div className={styles.page}>
    <GeneralMobileHeader onBackPress={onBack} minHeight={56} />
    <div className={styles.form}>{children}</div>
  </div>
);
