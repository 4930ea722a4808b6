import { NAVIGATION_ROUTES } from '@/routing/paths';
import { CompanyBasicDetailPageShell } from './CompanyBasicDetailPageShell';

/** Phone page of a company opened from a chat. */
const CompanyBasicDetailPageInChat = () => (
  <CompanyBasicDetailPageShell closeFallbackRoute={NAVIGATION_ROUTES.CHAT} />
);
export default CompanyBasicDetailPageInChat;
