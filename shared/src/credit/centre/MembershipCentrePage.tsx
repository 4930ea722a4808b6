import styles from './centre.module.css';
import { MembershipCentre } from './MembershipCentre';

const MembershipCentrePage = () => (
  <div className={styles.page}>
    <MembershipCentre />
  </div>
);
export default MembershipCentrePage;
