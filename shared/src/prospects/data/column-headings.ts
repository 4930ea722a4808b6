import { toSimplified } from './table-cells';

/** Known column headings in the languages of exporters and their buyers, without blanks and punctuation. */
const HEADINGS = {
  display_name: `
    displayname company name nameofcompany nameofthecompany customer client buyer importer exporter supplier vendor
    manufacturer distributor dealer wholesaler retailer exhibitor consignee shipper account firm business organization
    organisation store
    公司 企业 单位 客户 买家 采购商 供应商 制造商 经销商 代理商 批发商 零售商 进口商 出口商 参展商 展商 收货人 名称 全称 英文名 中文名
    firma firmenname unternehmen kunde lieferant hersteller importeur aussteller
    empresa compañía razónsocial nombredelaempresa importador comprador cliente proveedor expositor
    société entreprise raisonsociale nomdelentreprise importateur fournisseur exposant
    azienda ragionesociale nomeazienda importatore
    razãosocial nomedaempresa
    компания названиекомпании наименованиекомпании наименование организация фирма покупатель клиент импортёр импортер
    поставщик получатель
    nazwa nazwafirmy nabywca
    firmaadı firmaadi şirket şirketadı şirketadi müşteri ithalatçı
    会社名`,
  website_url:
    'websiteurl website url web homepage site 官网 网站 网址 官方网站 主页 webseite internetseite páginaweb sitioweb siteweb sitoweb site сайт вебсайт websitesi ウェブサイト stronawww stronainternetowa',
  domain: 'domain 域名',
  prospect_type: 'prospecttype type 客户类型 类型',
  country_code:
    'countrycode country region countryregion 国家 所在国家 国别 国家地区 国家或地区 地区 land país pays paese страна ülke 国 kraj',
  industry: 'industry sector 行业 所属行业',
  employees: 'employees size headcount 员工数 员工人数 人数 规模 公司规模',
  location:
    'location address city 地址 公司地址 详细地址 城市 所在地 ort stadt adresse ciudad dirección ville città cidade endereço город адрес adres miasto şehir',
  phone:
    'phone tel telephone phonenumber phoneno telno mobile 电话 手机电话 公司电话 联系电话 电话号码 手机 手机号 手机号码 telefon teléfono telefone телефон 電話番号',
  email_addresses:
    'emailaddresses emailaddress email emails mail 邮箱 公司邮箱 电子邮箱 邮箱地址 邮件 电邮 电子邮件 correoelectrónico correo courriel почта электроннаяпочта eposta элпочта',
  key_words: 'keywords products tags 关键词 产品 主营产品',
  facebook: 'facebook',
  linkedin: 'linkedin linkedinurl 领英',
  instagram: 'instagram',
  whatsapp: 'whatsapp',
  description: 'description about notes remark remarks 简介 公司简介 描述 公司描述 备注',
  contact_name:
    'contact contactname contactperson keycontact 联系人 联系人姓名 姓名 关键联系人 ansprechpartner kontakt contacto contato контактноелицо 担当者 контакт osobakontaktowa yetkili',
  first_name: 'firstname givenname',
  last_name: 'lastname surname familyname',
  contact_title: 'title position jobtitle 职位 职务 职称 должность stanowisko unvan',
  contact_email: 'contactemail 联系人邮箱',
  contact_phone: 'contactphone 联系人电话 联系人手机 联系人手机号',
} as const;
export type Column = keyof typeof HEADINGS;
/** Without accents, which many lists omit. */
const lettersOf = (words: string): string =>
  toSimplified(words.normalize('NFD').replaceAll(/[^\p{L}\d]/gu, ''));
const COLUMNS = new Map<string, Column>(
  Object.entries(HEADINGS).flatMap(([column, words]) =>
    words
      .trim()
      .split(/\s+/)
      .map((word): [string, Column] => [lettersOf(word), column as Column]),
  ),
);
const lookUpColumn = (words: string): Column | undefined => {
  const letters = lettersOf(words);
  // A prefix that only names the company or customer is ignored: "公司网址", "客户邮箱".
  const withoutPrefix = letters.replace(/^(?:公司|企业|客户|company|customer)/, '');
  const column = COLUMNS.get(letters) ?? COLUMNS.get(withoutPrefix);
  if (column) return column;
  // The name of any party is that of the company: "采购商名称", "importer name".
  const party = letters.replace(/(?:名称|全称|名|name)$/, '');
  return COLUMNS.get(party) === 'display_name' ? 'display_name' : undefined;
};

/** The column for a heading, including headings with a remark or in two languages: "公司名称（英文） Company". */
export function columnOf(heading: string): Column | undefined {
  const words = heading.toLowerCase();
  const withoutRemark = words.replaceAll(/\(.*?\)|（.*?）/g, '');
  const column = lookUpColumn(words) ?? lookUpColumn(withoutRemark);
  if (column) return column;
  // In two languages: both parts must be headings.
  const chinese = lookUpColumn(withoutRemark.replaceAll(/[^\p{sc=Han}\d]/gu, ''));
  const foreign = lookUpColumn(withoutRemark.replaceAll(/\p{sc=Han}/gu, ''));
  return foreign && chinese;
}
