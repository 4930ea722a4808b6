import { navigation } from '@/routing/navigation';
import { NAVIGATION_ROUTES } from '@/routing/paths';
import { CreditDetailModal } from './CreditDetailModal';

/** Returns to the previous page, or to the chat if there is none. */
const leavePage = (): void =>
  navigation.canGoBack()
    ? navigation.goBack()
    : navigation.navigate(NAVIGATION_ROUTES.CHAT, { replace: true });

/** The points dialog as a page of its own. */
const CreditDetailPage = () => <CreditDetailModal isOpen onClose={leavePage} />;
export default CreditDetailPage;
