import { bytes, Refusal } from '../core/answers';
import type { Call } from '../core/call';
import { xlsx } from '../files/documents';
import { countryName } from './markets';
import type { ProspectCompany } from './records';
import { visible } from './visible';

const COLUMNS: [title: string, read: (company: ProspectCompany) => string | null | undefined][] = [
  ['公司名称', ({ display_name }) => display_name],
  ['官网', ({ website_url }) => website_url],
  ['国家', ({ country_code }) => countryName(country_code) || country_code],
  ['行业', ({ industry }) => industry],
  ['员工数', ({ employees }) => employees],
  ['地址', ({ location }) => location],
  ['电话', ({ phone }) => phone],
  ['邮箱', ({ email_addresses }) => email_addresses.join('; ')],
  ['联系人', ({ key_contact: [person] }) => person?.name],
  ['职位', ({ key_contact: [person] }) => person?.title],
  ['联系人邮箱', ({ key_contact: [person] }) => person?.email],
  ['联系人手机号', ({ key_contact: [person] }) => person?.phone],
  ['发现时间', ({ created_at }) => created_at?.slice(0, 10)],
];

/** A spreadsheet of the companies that the address names, in that order. */
export function exportCompanies(call: Call): Response {
  const all = new Map(visible(call).map((company) => [company.id, company]));
  const wanted = call.list('company_basic_ids').flatMap((id) => all.get(Number(id)) ?? []);
  if (!wanted.length) throw new Refusal(404, '没有可以导出的潜客');
  const rows = wanted.map((company) => COLUMNS.map(([, read]) => read(company) ?? ''));
  return bytes(
    xlsx([COLUMNS.map(([title]) => title), ...rows], '潜客'),
    'application/vnd.openxmlformats-officedocument.spreadsheetml.sheet',
    `潜客列表-${call.world.time().slice(0, 10)}.xlsx`,
  );
}
