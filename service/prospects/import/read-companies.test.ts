import { expect, test } from 'vitest';
import { readCompanies } from './read-companies';

test('merges one row per contact into one company', () => {
  const list = [
    ['公司名称', '邮箱', '联系人', '联系人邮箱', '电话'],
    ['Sol SA', 'Info: info@sol.example / <eu@sol.example>', 'Ana', 'ana@sol.example', '无'],
    ['Sol SA', 'N/A', 'Luis', 'luis@sol.example', '0034'],
    ['sol sa', 'info@sol.example', 'Ana', 'ana@sol.example', '0035'],
  ];
  expect(readCompanies([list])).toEqual([
    {
      row_no: 1,
      display_name: 'Sol SA',
      phone: '0034',
      email_addresses: ['info@sol.example', 'eu@sol.example'],
      key_contacts: [
        { name: 'Ana', email: 'ana@sol.example' },
        { name: 'Luis', email: 'luis@sol.example', phone: '0034' },
      ],
    },
  ]);
});

test('reads all contacts of a row, as exported', () => {
  const list = [
    ['公司名称', '联系人', '联系人邮箱', '联系人 2', '职位 2', '联系人邮箱 2', '联系人手机号 2'],
    ['Sol SA', 'Ana', 'ana@sol.example', 'Luis', 'Buyer', 'luis@sol.example', '0034'],
    ['Luna SA', 'Eva', '', '', '', '', ''],
  ];
  expect(readCompanies([list]).map((company) => company.key_contacts)).toEqual([
    [
      { name: 'Ana', email: 'ana@sol.example' },
      { name: 'Luis', title: 'Buyer', email: 'luis@sol.example', phone: '0034' },
    ],
    [{ name: 'Eva' }],
  ]);
});

test.each([
  {
    what: 'side by side',
    list: [
      ['公司名称', '联系人1', '邮箱1', '电话1', '联系人2', '邮箱2', '电话2'],
      ['Sol SA', 'Ana', 'ana@sol.example', '0034', 'Luis', 'luis@sol.example', '0035'],
    ],
  },
  {
    what: 'in a row each',
    list: [
      ['公司名称', '联系人', '邮箱', '手机'],
      ['Sol SA', 'Ana', 'ana@sol.example', '0034'],
      ['Sol SA', 'Luis', 'luis@sol.example', '0035'],
    ],
  },
])('contacts $what keep their phone numbers', ({ list }) => {
  expect(readCompanies([list])[0]?.key_contacts).toEqual([
    { name: 'Ana', email: 'ana@sol.example', phone: '0034' },
    { name: 'Luis', email: 'luis@sol.example', phone: '0035' },
  ]);
});

test('does not merge companies with pages on the same social network', () => {
  const list = [
    ['客户\n名称', '公司网址', '客户国家'],
    ['Sol Inc', 'https://www.facebook.com/sol', 'U.S.A.'],
    ['Luna SA', 'https://es.facebook.com/luna', '西班牙'],
  ];
  expect(readCompanies([list])).toMatchObject([
    { display_name: 'Sol Inc', country_code: 'US' },
    { display_name: 'Luna SA', country_code: 'ES' },
  ]);
});

test('does not merge companies with pages in the same directory, and names a company without a name by its site', () => {
  const list = [
    ['公司名称', '网址'],
    ...['Sol', 'Luna', 'Mar'].map((name) => [name, `https://directory.example/${name}`]),
    ...['Rio', 'Rio SA'].map((name) => [name, `https://rio.example/${name}`]),
    ['', 'www.nameless.example'],
  ];
  expect(readCompanies([list]).map(({ display_name, domain }) => [display_name, domain])).toEqual([
    ['Sol', undefined],
    ['Luna', undefined],
    ['Mar', undefined],
    ['Rio', 'rio.example'],
    ['nameless.example', 'nameless.example'],
  ]);
});

test('ignores titles, column groups, repeated headings and totals', () => {
  const headings = ['公司名称（英文） Company', 'Country', 'Tel.'];
  const list = [
    ['客户'],
    ['公司', '', '联系方式'],
    headings,
    ['Total', 'Turkey', '0034'],
    headings,
    ['Sol SA', '中国香港', '0035'],
    ['合计：', '美元', '2', '6001.2'],
    ['合计 3 家', '', ''],
  ];
  expect(readCompanies([list])).toEqual([
    { row_no: 1, display_name: 'Total', country_code: 'TR', phone: '0034' },
    { row_no: 2, display_name: 'Sol SA', country_code: 'HK', phone: '0035' },
  ]);
});

test.each([
  [
    'a list of persons, as English programs export it',
    ['First Name', 'Last Name', 'Company'],
    ['Ana', 'Sol', 'Sol SA'],
    { key_contacts: [{ name: 'Ana Sol' }] },
  ],
  [
    'an address beside a person',
    ['公司', '联系人', '邮箱'],
    ['Sol SA', 'Ana Sol', 'ana@sol.example'],
    {
      email_addresses: ['ana@sol.example'],
      key_contacts: [{ name: 'Ana Sol', email: 'ana@sol.example' }],
    },
  ],
  [
    'a list from 台湾',
    ['聯絡人', '國家／地區', '公司名稱', '電話'],
    ['Ana Sol', '德\n國', 'Sol\nSA', '02'],
    { key_contacts: [{ name: 'Ana Sol', phone: '02' }], country_code: 'DE', phone: '02' },
  ],
  [
    'a list in Russian',
    ['Название компании', 'Страна', 'Эл. почта'],
    ['Sol SA', 'Германия', 'info@sol.example'],
    { country_code: 'DE', email_addresses: ['info@sol.example'] },
  ],
])('reads %s', (_what, headings, row, fields) => {
  expect(readCompanies([[headings, row]])).toEqual([{ row_no: 1, display_name: 'Sol SA', ...fields }]);
});
