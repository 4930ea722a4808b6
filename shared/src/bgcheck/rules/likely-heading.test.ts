import { expect, it } from 'vitest';
import { readCompanyList, removeCompanies } from './company-list';

const readNames = (text: string) => {
  const { companies, likelyHeadings } = readCompanyList(text);
  const namesOf = (list: typeof companies) => list.map(({ company_name }) => company_name);
  return { headings: namesOf(likelyHeadings), companies: namesOf(companies) };
};

const COMPANIES = ['Acme', 'Beta'];
/** What both companies have in a column, by its heading. Any other column has their names. */
const VALUES: readonly (readonly [heading: RegExp, values: readonly string[]])[] = [
  [/^(?:序号|No\.)$/, ['1', '2']],
  [/国|country|país|pays|land|paese|страна/i, ['德国', 'France']],
  [/网|website|url|site/i, ['acme.example', 'beta.example']],
  [/邮|mail/i, ['ann@acme.example', 'bob@beta.example']],
  [/电话|phone/i, ['+49 30 123', '030 456']],
  [/联系|contact/i, ['Ann Lee', 'Bob Ray']],
  [/行业|产品|产地|industry|products|owner|status/i, ['灯具', '家具']],
];
const valuesBelow = (heading: string): readonly string[] =>
  VALUES.find(([pattern]) => pattern.test(heading))?.[1] ?? COMPANIES;

it.each(
  [
    '公司英文名称 国家',
    '潜在客户 国家 联系人',
    'Legal_Name Country',
    '买方 国家',
    '目标客户 网址',
    '客户公司名称 国别',
    '海外买家 国家 邮箱',
    '潜客 联系人 电话',
    '对方单位 官网',
    '进口商英文名 国家',
    '国家 潜在客户 联系人',
    '序号 海外客户全称 行业 国家',
    '客户简称 国家',
    '甲方 国家',
    'Trading_Name Country Website',
    'Registered_Name Country',
    'Entity Country',
    'Prospect Email',
    'Lead Country Email',
    'Buyer_Company Country',
    'Business_Partner Country',
    'Retail_Chain Country',
    'No. Legal_Name Country',
    'Target_Account Industry',
    'Company_/_Brand Country',
    'Who Country Phone',
    'Company_Legal_Name HQ_Country Main_Products',
    'Nombre_comercial País',
    'Denominación_social País',
    'Nom_commercial Pays',
    'Bezeichnung Land',
    'Handelsname Website',
    'Denominazione Paese',
    'Заказчик Страна',
    '取引先 国 URL',
    '潜在客户',
    '客户名单',
    '公司英文名称',
    'Legal_Name',
    'Potential_Customers',
    'Leads',
  ].map((row) => row.split(' ').map((cell) => cell.replaceAll('_', ' '))),
)('takes the first row for headings: %s %s %s', (...cells) => {
  for (const companies of [COMPANIES, COMPANIES.slice(0, 1)]) {
    const rows = companies.map((_, row) => cells.map((heading) => valuesBelow(heading)[row]));
    const text = [cells, ...rows].map((row) => row.join('\t')).join('\n');
    expect(readNames(text).companies).toEqual(companies);
  }
});

it.each([
  'Acme | 手机 / Beta | 耳机',
  'Acme | Importer / Beta | Distributor',
  'Acme | 经销商 / Beta | 工厂',
  'Acme | Site / Beta | Office',
  'Acme | Email / Beta | Phone',
  'Acme | 客户 / Beta | 潜在客户',
  'Acme | 新客户 / Beta | 老客户',
  'Target / Walmart',
  'Target | United States / Walmart | United States',
  'Entity | US / Acme | US',
  'Country Road | Australia / Acme | Australia',
  'Land Rover | UK / Ford | US',
  'Title Nine | US / Acme | US',
  'Domain Group | Australia / Acme | US',
  'The Company Store / Acme',
  'Container Store | US / Acme | US',
  'Next / Boots',
  'Free | France / Orange | France',
  'Business Name Ltd / Acme',
  'Contact GmbH / Acme',
  'Legal & General | UK / Acme | UK',
  'Potential Trading LLC / Acme',
  'Target Company S.A. | 国家 / Acme | 国家',
  'Buyer Company Ltd | Website / Acme | acme.example',
  'The Brand Company / Acme',
  'Full Name Ltd. / Acme',
  'Name It | Denmark / Acme | Denmark',
  'Client First | US / Acme | US',
  'Firma Müller | Germany / Firma Schulz | Germany',
  'Phone House | Spain / Acme | Spain',
  '名创优品 | 中国 / Acme | 中国',
  '企业家具厂 | 中国 / Acme | 中国',
  '客户家居有限公司 / Acme',
  '海外国际贸易公司 / Acme',
  '中文在线 | 中国 / Acme | 中国',
  '潜在科技 | 中国 / Acme | 中国',
  '目标家居 / Acme',
])('takes the first row for a company: %s', (text) => {
  const rows = text.split(' / ');
  const companies = rows.map((row) => row.split(' | ')[0]);
  expect(readNames(rows.join('\n').replaceAll(' | ', '\t'))).toEqual({ headings: [], companies });
});

it('removes companies that were taken for headings, once they were checked', () => {
  const text = 'Acme\t\nBeta\tProducts\nGamma\tServices';
  expect(readNames(text)).toEqual({ headings: ['Acme', 'Beta'], companies: ['Gamma'] });
  expect(removeCompanies(text, ({ company_name: name }) => COMPANIES.includes(name))).toBe('Gamma\tServices');
});
it('does not take headings for companies when they are repeated', () =>
  expect(readNames('潜在客户\t国家\nAcme\t德国\n潜在客户\t国家\nBeta\t法国')).toEqual({
    headings: ['潜在客户'],
    companies: COMPANIES,
  }));
