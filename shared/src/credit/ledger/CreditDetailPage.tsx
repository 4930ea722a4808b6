import { leavePage } from '../leave-page';
import { CreditDetailModal } from './CreditDetailModal';

/** The points dialog as a page of its own. */
const CreditDetailPage = () => <CreditDetailModal isOpen onClose={leavePage} />;
export default CreditDetailPage;
