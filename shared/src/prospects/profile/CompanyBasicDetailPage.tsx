import { NAVIGATION_ROUTES } from '@/routing/paths';
import { CompanyBasicDetailPageShell } from './CompanyBasicDetailPageShell';

/** Phone page of a company opened from a list. */
const CompanyBasicDetailPage = () => (
  <CompanyBasicDetailPageShell closeFallbackRoute={NAVIGATION_ROUTES.CUSTOMER} />
);
export default CompanyBasicDetailPage;
