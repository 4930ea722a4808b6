import { routes } from '../core';
import { editCompany } from './edit';
import { exportCompanies } from './export';
import { flagPicture } from './flag-picture';
import { detailedCompany } from './response-bodies';
import { companyOf, listPage } from './visible-companies';

export default routes((on) => {
  on.root.open.get('/w160/:picture', ({ params }) => flagPicture(params['picture']));
  on.get('/prospect/companies', listPage);
  on.get('/prospect/companies/export', exportCompanies);
  on.get('/prospect/companies/:id', (call) => ({ data: detailedCompany(call.world, companyOf(call)) }));
  on.patch('/prospect/companies/:id', editCompany);
  on.post('/prospect/companies/:id/read', (call) => {
    const company = companyOf(call);
    company.is_read = true;
    return { data: { id: company.id, is_read: true } };
  });
});
