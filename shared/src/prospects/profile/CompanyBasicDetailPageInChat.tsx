import { NAVIGATION_ROUTES } from '@/routing/paths';
import { CompanyBasicDetailPageShell } from './CompanyBasicDetailPageShell';

/** A company opened from a chat, on a phone. */
const CompanyBasicDetailPageInChat = () => (
  <CompanyBasicDetailPageShell closeFallbackRoute={NAVIGATION_ROUTES.CHAT} />
);
export default CompanyBasicDetailPageInChat;
