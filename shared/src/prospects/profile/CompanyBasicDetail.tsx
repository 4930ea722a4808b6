import { useEffect } from 'react';
import { Detail, DetailHead, Fact, Facts, Section } from '@/design/screen';
import { getCountryDisplayName } from '../data/countries';
import { normalizeCompanyKeyContactList } from '../data/key-contact';
import { CompanyTags } from '../grouping/CompanyTagPill';
import { nameOfCompany } from '../rules/company-name';
import { useCustomerContext } from '../store/store';
import { useCompany } from '../store/use-company';
import { CountryFlag } from './CountryFlag';
import type { CompanyBasicDetailProps } from './props';

/** What is known of a company and its people. */
export function CompanyBasicDetail({ company: given, readOnly = false }: CompanyBasicDetailProps) {
  const known = useCompany(given.id, given);
  const company = readOnly ? given : known;
  const refresh = useCustomerContext((state) => state.refreshSpecificCompany);
  useEffect(() => {
    if (!readOnly) void refresh(given.id);
  }, [refresh, given.id, readOnly]);
  const people = normalizeCompanyKeyContactList(company.key_contact);
  return (
    <Detail>
      <DetailHead
        isCompany
        name={nameOfCompany(company)}
        second={company.industry}
        actions={<CompanyTags tags={company.tags} />}
      />
      <Section title="公司概况">
        <Facts>
          <Fact label="官网">{company.domain}</Fact>
          <Fact label="国家">
            {company.country_code ? (
              <span>
                <CountryFlag code={company.country_code} /> {getCountryDisplayName(company.country_code)}
              </span>
            ) : null}
          </Fact>
          <Fact label="地址">{company.location}</Fact>
          <Fact label="员工规模">{company.employees}</Fact>
          <Fact label="公司电话">{company.phone}</Fact>
          <Fact label="公司邮箱">{company.email_addresses?.join(', ')}</Fact>
        </Facts>
      </Section>
      {people.length ? (
        <Section title="联系人" count={people.length}>
          <Facts>
            {people.map((person) => (
              <Fact key={person.contact_uid ?? person.name + person.email} label={person.name}>
                {[person.title, person.email].filter(Boolean).join(' · ')}
              </Fact>
            ))}
          </Facts>
        </Section>
      ) : null}
    </Detail>
  );
}
