import { Fact, Facts } from '@/design/screen';
import { listOrEmpty } from '@/platform/read-value';
import type { ProspectImportCompany } from '../data/import-job';
import styles from './preview.module.css';
import { arrayOrDash, valueOrDash } from './rows';

/** All data of a company from the files. */
export function PreviewDetails({ company }: { company: ProspectImportCompany }) {
  const contacts = listOrEmpty(company.key_contacts).filter(Boolean);
  const facts: [label: string, value: string][] = [
    ['公司类型', valueOrDash(company.prospect_type)],
    ['国家 / 地区', valueOrDash(company.country_code)],
    ['行业', valueOrDash(company.industry)],
    ['企业规模', valueOrDash(company.employees)],
    ['地址', valueOrDash(company.location)],
    ['电话', valueOrDash(company.phone)],
    ['公司邮箱', arrayOrDash(company.email_addresses)],
    ['关键词', arrayOrDash(company.key_words)],
    ['Facebook', valueOrDash(company.facebook)],
    ['LinkedIn', valueOrDash(company.linkedin)],
    ['Twitter', valueOrDash(company.twitter)],
    ['Instagram', valueOrDash(company.instagram)],
    ['Crunchbase', valueOrDash(company.crunchbase)],
    ['WhatsApp', valueOrDash(company.whatsapp)],
    ['公司描述', valueOrDash(company.description)],
  ];
  return (
    <div className={styles.details}>
      <Facts>
        {facts.map(([label, value]) => (
          <Fact key={label} label={label}>
            {value}
          </Fact>
        ))}
      </Facts>
      <h4>关键联系人</h4>
      {contacts.length ? null : <p>未识别到关键联系人</p>}
      <ul>
        {contacts.map(({ name, title, email, linkedin, whatsapp }, index) => (
          <li key={`${email || linkedin || name || 'contact'}-${index}`}>
            <strong>{valueOrDash(name || email || linkedin)}</strong>
            <span>职位：{valueOrDash(title)}</span>
            <span>邮箱：{valueOrDash(email)}</span>
            <span>LinkedIn：{valueOrDash(linkedin)}</span>
            <span>WhatsApp：{valueOrDash(whatsapp)}</span>
          </li>
        ))}
      </ul>
    </div>
  );
}
