/*
 * Tests how pasted text becomes a list of companies, from single lines up to tables with headings,
 * titles and totals, and how companies are removed from the text again. Single lines go straight
 * to the line parser; whole texts go through the list reader, which also finds columns and
 * duplicates. Most table cases compare only the names in `companies`, where rows that are merely
 * likely headings do not appear.
 */
import { expect, it } from 'vitest';
import { parseCompanyLine } from './company-line';
import { readCompanyList, removeCompanies } from './company-list';

// Only one list mark is removed, so "1. - Acme" keeps its dash. In "1.community.org" the number is
// a mark, because "com" is followed by more letters, whereas "1688.com" stays whole. An address at
// a public mail provider becomes the name itself, since its domain says nothing about the company.
// A space rules out a web address, as in "/about us". "宁波海天。" keeps its full stop because
// half-width text is used only for addresses. "ajax.com" must not pass for the network whose
// domain it ends with.
it.each([
  ['Acme GmbH', { company_name: 'Acme GmbH' }],
  [' - Acme', { company_name: 'Acme' }],
  ['•Acme', { company_name: 'Acme' }],
  ['Acme  GmbH', { company_name: 'Acme GmbH' }],
  ['12) Acme', { company_name: 'Acme' }],
  ['3、宁波海天', { company_name: '宁波海天' }],
  ['1. Acme', { company_name: 'Acme' }],
  ['1.Acme', { company_name: 'Acme' }],
  ['1.acme.com', { company_name: 'acme.com', domain: 'acme.com' }],
  ['1.community.org', { company_name: 'community.org', domain: 'community.org' }],
  ['1. - Acme', { company_name: '- Acme' }],
  ['1. 3M', { company_name: '3M' }],
  ['2.', null],
  [' · ', null],
  ['Sales@Nordhus.Example', { company_name: 'nordhus.example', email: 'Sales@Nordhus.Example' }],
  ['"O\'Neil, Ann" <ann@acme.com>;', { company_name: 'acme.com', email: 'ann@acme.com' }],
  ['Anna@Yahoo.co.uk', { company_name: 'anna@yahoo.co.uk', email: 'Anna@Yahoo.co.uk' }],
  ['sales@nordhus', { company_name: 'sales@nordhus' }],
  ['sales＠nordhus。com', { company_name: 'nordhus.com', email: 'sales@nordhus.com' }],
  ['www。acme。com', { company_name: 'acme.com', domain: 'acme.com' }],
  ['E.Leclerc', { company_name: 'E.Leclerc' }],
  ['宁波海天。', { company_name: '宁波海天。' }],
  ['HTTPS://WWW.Acme.com/about us', { company_name: 'HTTPS://WWW.Acme.com/about us' }],
  ['HTTPS://WWW.Acme.com/about', { company_name: 'acme.com', domain: 'acme.com' }],
  // A page in a social network is not the company's own domain.
  ['https://www.facebook.com/Acme.Lights/?ref=1', { company_name: 'facebook.com/acme.lights' }],
  ['de.linkedin.com/company/acme', { company_name: 'de.linkedin.com/company/acme' }],
  ['facebook.com', { company_name: 'facebook.com', domain: 'facebook.com' }],
  ['ajax.com/a', { company_name: 'ajax.com', domain: 'ajax.com' }],
  // Numbers that are part of a name are not list marks.
  ['1688.com', { company_name: '1688.com', domain: '1688.com' }],
  ['2. 1688.com', { company_name: '1688.com', domain: '1688.com' }],
  ['360.cn/about', { company_name: '360.cn', domain: '360.cn' }],
  ['58.COM.CN', { company_name: '58.com.cn', domain: '58.com.cn' }],
  ['163.com 网易', { company_name: '163.com 网易' }],
  ['3.14 GmbH', { company_name: '3.14 GmbH' }],
  ['2024.05.01', { company_name: '2024.05.01' }],
])('parses %j as %j', (line, company) => expect(parseCompanyLine(line)).toEqual(company));

it.each([
  ['Acme Inc\tU.S.A\tacme.example', 'acme.example'],
  ['Acme Inc\tJ.Smith\tSt.Gallen\tA60.E27', undefined],
  ['Acme Inc\tU.S.A\twww.acme.lamps', 'acme.lamps'],
  ['公司\t联系人\t网址\nAcme Inc\tWang.li\tacme.lamps', 'acme.lamps'],
])('takes the domain only from a web address: %j', (text, domain) =>
  expect(readCompanyList(text).companies).toMatchObject([
    { company_name: 'Acme Inc', ...(domain && { domain }) },
  ]),
);

it('removes duplicates and keeps the order', () => {
  const text = 'Acme\r\n\r\n1. ACME\nsales@acme.com\ninfo@acme.com\nacme.com\nSALES@acme.com\n-\n';
  expect(readCompanyList(text).companies).toEqual([
    { company_name: 'Acme' },
    { company_name: 'acme.com', email: 'sales@acme.com' },
    { company_name: 'acme.com', email: 'info@acme.com' },
    { company_name: 'acme.com', domain: 'acme.com' },
  ]);
});

// `raw_row` joins the filled cells and is present only if there are several: the empty last cell
// of Acme is left out, and Borealis, alone in its row, has none. The search for titles relies on
// this to recognize rows with one cell.
it('reads each row copied from a spreadsheet as one company', () =>
  expect(
    readCompanyList('1\tNordwind GmbH\twww.nordwind.example\t德国\nAcme\tsales@acme.com\t\n\tBorealis')
      .companies,
  ).toEqual([
    {
      company_name: 'Nordwind GmbH',
      domain: 'nordwind.example',
      raw_row: '1 | Nordwind GmbH | www.nordwind.example | 德国',
    },
    { company_name: 'Acme', email: 'sales@acme.com', raw_row: 'Acme | sales@acme.com' },
    { company_name: 'Borealis' },
  ]));

/**
 * Serves directly as the body of the tables below, whose columns are its two arguments. Names are
 * compared in order and in full, so a heading taken for a company fails as much as a lost one.
 */
const expectNames = (text: string, names: readonly string[]) =>
  expect(readCompanyList(text).companies.map(({ company_name }) => company_name)).toEqual(names);
// A heading word further down can be a company: "Company" in the third line of its case is kept.
// Values that repeat in a column, such as 企业, must not displace the names.
it.each([
  ['公司名称\t跟进\nNordwind\t官网', ['Nordwind']],
  ['No.\tCompany\tWebsite\r\n1\tNordwind\tnordwind.example\r\n', ['Nordwind']],
  ['客户名称\nNordwind\nCompany', ['Nordwind', 'Company']],
  ['Company\tHS Code\nNordwind\t9405', ['Nordwind']],
  ['Company\nNordwind', ['Nordwind']],
  ['序號\t公司名稱\t聯絡人\n1\tAcme\t陳先生', ['Acme']],
  ['公司名称\t类型\nAcme\t企业\nBeta\t企业\nGamma\t企业', ['Acme', 'Beta', 'Gamma']],
  ['排名\t公司英文名\t国家\n1\tAcme\t德国', ['Acme']],
  ['Consignee Name\tCountry\nAcme\tDE', ['Acme']],
  ['Account Name\tAccount Owner\nAcme\tAnn', ['Acme']],
  ['Exhibitor\tStand\nAcme\tA60.E27', ['Acme']],
  ['Supplier\nAcme\nBeta', ['Acme', 'Beta']],
  ['进口商\nAcme\nBeta', ['Acme', 'Beta']],
  ['Firmenname\tBranche\nAcme\tLampen', ['Acme']],
  ['№\tКомпания\tСайт\n1\tАкме\takme.ru', ['Акме']],
  ['Razon Social\tRUC\nAcme\t2051', ['Acme']],
  // Headings in other languages stand above numbers and addresses.
  ['Lp.\tNazwa firmy\tKraj\tTelefon\n1\tAcme\tPolska\t22 1\n2\tBeta\tPolska\t', ['Acme', 'Beta']],
])('skips headings: %j', expectNames);
// Acme appears once although its two rows have different contacts, because rows of a table are
// compared by name and domain, not by mail address. The name may stand in any column, after a
// kind, a country or a stand number, and may begin with a digit, as "3M" does.
it.each([
  ['Acme\tann@acme.com\nAcme\tbob@acme.com\nABC公司\tLED产品', ['Acme', 'ABC公司']],
  ['Acme\t企业\t德国\nBeta\t企业\t德国', ['Acme', 'Beta']],
  ['Acme\tunknown\nBeta\t+49 30\nGamma\t+49 31', ['Acme', 'Beta', 'Gamma']],
  ['企业\tAcme\t德国\n企业\tBeta\t德国\n经销商\tGamma\t德国', ['Acme', 'Beta', 'Gamma']],
  ['A60.E27\tAcme\nB12\tBeta', ['Acme', 'Beta']],
  ['Deutschland\tAcme\nÖsterreich\t3M', ['Acme', '3M']],
])('finds the names in a table without headings: %j', expectNames);
// Titles are dropped only once clear headings follow, and the rows above are judged together: in
// the fourth case Acme has two cells, so Beta, with one cell, is no title either and stays.
// "Total" beside a country counts as a company, whereas 合计 beside amounts is a sum.
it.each([
  [
    '广交会名单\t\t\n国家/地区\t公司 Company\t日期\n德国\tAcme\t2024.05.01\n德国\tBeta\t2024.05.01',
    ['Acme', 'Beta'],
  ],
  ['德国\tAcme\t12.50\n德国\tBeta GmbH\t12.50\n合计\tUSD\t25.00', ['Acme', 'Beta GmbH']],
  ['Acme\t德国\n公司名称\t国家\nTotal\tFrance\nTotal\t2 家', ['Acme', 'Total']],
  ['Acme\t德国\nBeta\t\n公司名称\t国家\nGamma\t法国', ['Acme', 'Beta', 'Gamma']],
  ['Data May\t\t\nHS Code\tImporter\tValue\n9405\tAcme\t12\n9405\tBeta\t12', ['Acme', 'Beta']],
])('skips titles and totals, and finds headings further down: %j', expectNames);
// Quotes are removed only where they wrap a cell with a line break or a separator; "Beta" in
// quotes on a line of its own keeps them. Joining the broken lines adds a space after "Müller" but
// none between Chinese characters. The comma in "Beta, Gamma & Co." does not split the name, since
// that text is divided by "|".
it.each([
  ['"Müller\n""Söhne"""\t德国\n"宁波\n海天"', ['Müller "Söhne"', '宁波海天']],
  ['"Acme" GmbH\n"Beta"', ['"Acme" GmbH', '"Beta"']],
  ['| 公司 | 官网 |\n| --- | :-: |\n| **Acme** | [acme.com](https://acme.com) |', ['Acme']],
  ['公司名称,官网,国家\n"Acme, Inc.",acme.com,美国\nBeta,,德国', ['Acme, Inc.', 'Beta']],
  ['Firma;Land\nAcme;Schweiz', ['Acme']],
  ['Acme | U.S.A | acme.example\nBeta, Gamma & Co.', ['Acme', 'Beta, Gamma & Co.']],
])('reads cells in quotes, Markdown tables and CSV files: %j', expectNames);

// "1. ACME" goes too, as a duplicate adds its line to the entry that was found first. The line of
// headings belongs to no company and therefore stays, unless no company is left: then the whole
// text becomes empty.
it.each([
  ['Acme\nBeta GmbH\n1. ACME', 'Beta GmbH'],
  ['国家\t公司名称\n德国\tAcme\n德国\tBeta GmbH', '国家\t公司名称\n德国\tBeta GmbH'],
  ['公司名称\nAcme', ''],
])('removes all lines of a company and keeps headings that others need: %j', (text, rest) =>
  expect(removeCompanies(text, ({ company_name }) => company_name === 'Acme')).toBe(rest),
);
