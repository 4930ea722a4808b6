import { leavePage } from '../leave-page';
import { CreditDetailModal } from './CreditDetailModal';

/** The points detail by itself, for whoever was sent here from elsewhere. */
const CreditDetailPage = () => <CreditDetailModal isOpen onClose={leavePage} />;
export default CreditDetailPage;
