import { navigation } from '@/routing/navigation';
import { NAVIGATION_ROUTES } from '@/routing/paths';
import { CreditDetailModal } from './CreditDetailModal';

/** The page has no sidebar and no address bar, so it needs a target of its own. */
const leavePage = (): void =>
  navigation.canGoBack()
    ? navigation.goBack()
    : navigation.navigate(NAVIGATION_ROUTES.CHAT, { replace: true });

/** The points dialog as a page of its own. */
const CreditDetailPage = () => <CreditDetailModal isOpen onClose={leavePage} />;
export default CreditDetailPage;
