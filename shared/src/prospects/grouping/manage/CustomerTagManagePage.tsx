import { navigation } from '@/routing/navigation';
import { NAVIGATION_ROUTES } from '@/routing/paths';
import { CustomerTagManageModal } from './CustomerTagManageModal';

const close = (): void =>
  navigation.canGoBack() ? navigation.goBack() : navigation.navigate(NAVIGATION_ROUTES.CUSTOMER);

/** Phone page for managing tags and groups. */
export default function CustomerTagManagePage() {
  return <CustomerTagManageModal visible isPage onClose={close} />;
}
