import { leavePage } from '../leave-page';
import styles from './centre.module.css';
import { MembershipCentre } from './MembershipCentre';

const MembershipCentrePage = () => (
  <div className={styles.page}>
    <MembershipCentre onClose={leavePage} />
  </div>
);
export default MembershipCentrePage;
