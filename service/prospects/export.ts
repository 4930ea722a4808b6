import { dayOf, fileResponse, HttpError, type Call } from '../core';
import { toRows, xlsx, XLSX_TYPE, type Columns } from '../files/xlsx';
import { countryName } from './markets';
import type { KeyContact, ProspectCompany } from './records';
import { toListedCompany } from './response-bodies';
import { visibleCompanies } from './visible-companies';

const GRADES = { p1: '重点跟进', p2: '常规跟进', p3: '持续观察' };
const names = (list: readonly { name: string }[]): string => list.map(({ name }) => name).join('; ');

type Company = ReturnType<typeof toListedCompany> & Pick<ProspectCompany, 'description'>;
const COMPANY_COLUMNS: Columns<Company> = [
  ['公司名称', ({ display_name }) => display_name],
  ['官网', ({ website_url }) => website_url],
  ['国家', ({ country_code }) => countryName(country_code)],
  ['行业', ({ industry }) => industry],
  ['员工数', ({ employees }) => employees],
  ['地址', ({ location }) => location],
  ['电话', ({ phone }) => phone],
  ['邮箱', ({ email_addresses }) => email_addresses.join('; ')],
  ['关键词', ({ key_words }) => key_words.join('; ')],
  ['简介', ({ description }) => description],
  ['跟进等级', ({ priority }) => priority && GRADES[priority]],
  ['标签', ({ tags }) => names(tags)],
  ['公海分组', ({ sea_groups }) => names(sea_groups)],
  ['发现时间', ({ created_at }) => created_at && dayOf(created_at)],
];
const CONTACT_COLUMNS: Columns<KeyContact> = [
  ['联系人', ({ name }) => name],
  ['职位', ({ title }) => title],
  ['联系人邮箱', ({ email }) => email],
  ['联系人手机号', ({ phone }) => phone],
];

/** Exports the requested companies, in that order, as a spreadsheet with one row per company and all its contacts. */
export function exportCompanies(call: Call): Response {
  const all = new Map(visibleCompanies(call).map((company) => [company.id, company]));
  const selected = call.list('company_basic_ids').flatMap((id) => all.get(Number(id)) ?? []);
  if (!selected.length) throw new HttpError(404, '没有可以导出的潜客');
  const contactCount = Math.max(1, ...selected.map(({ key_contact }) => key_contact.length));
  const contactColumns = Array.from({ length: contactCount }, (_, index): Columns<Company> =>
    CONTACT_COLUMNS.map(([title, read]) => [
      index ? `${title} ${index + 1}` : title,
      ({ key_contact }) => key_contact[index] && read(key_contact[index]),
    ]),
  );
  const rows = toRows(
    [...COMPANY_COLUMNS, ...contactColumns.flat()],
    selected.map((company) => ({ ...company, ...toListedCompany(call.world, company) })),
  );
  return fileResponse(xlsx(rows, '潜客'), XLSX_TYPE, `潜客列表-${dayOf(call.world.time())}.xlsx`);
}
