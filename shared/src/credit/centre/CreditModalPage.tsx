import styles from './centre.module.css';
import { CreditModal } from './CreditModal';

const CreditModalPage = () => (
  <div className={styles.page}>
    <CreditModal />
  </div>
);
export default CreditModalPage;
