import { navigation } from '@/routing/navigation';
import { NAVIGATION_ROUTES } from '@/routing/paths';
import { CreditDetailModal } from './CreditDetailModal';

const leave = () =>
  navigation.canGoBack()
    ? navigation.goBack()
    : navigation.navigate(NAVIGATION_ROUTES.CHAT, { replace: true });

/** The points detail by itself, for whoever was sent here from elsewhere. */
const CreditDetailPage = () => <CreditDetailModal isOpen onClose={leave} />;
export default CreditDetailPage;
