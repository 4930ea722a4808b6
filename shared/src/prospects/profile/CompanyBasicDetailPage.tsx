import { NAVIGATION_ROUTES } from '@/routing/paths';
import { CompanyBasicDetailPageShell } from './CompanyBasicDetailPageShell';

/** A company opened from a list, on a phone. */
const CompanyBasicDetailPage = () => (
  <CompanyBasicDetailPageShell closeFallbackRoute={NAVIGATION_ROUTES.CUSTOMER} />
);
export default CompanyBasicDetailPage;
