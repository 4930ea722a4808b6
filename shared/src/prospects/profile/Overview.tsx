import { Mail, Phone, TriangleAlert, type LucideIcon } from 'lucide-react';
import type { ReactNode } from 'react';
import { OutsideLink, useOpenExternalUrl } from '@/design/controls/external-link';
import { CopyableText } from '@/design/controls/text';
import { withSoftBreaks } from '@/design/controls/text/soft-breaks';
import { Tooltip } from '@/design/controls/tooltip';
import { Section } from '@/design/screen';
import type { ProspectCompany } from '../data/company';
import { customerType, resolveCompanyWebsiteDisplay } from '../rules/display';
import { CountryFlag } from './CountryFlag';
import { countryName, orDash, socialEntries, textsOf } from './overview-texts';
import styles from './profile.module.css';

const Line = ({ label, Icon, children }: { label: string; Icon?: LucideIcon; children: ReactNode }) => (
  <div>
    <dt>
      {Icon ? <Icon size={14} aria-hidden /> : null}
      {label}
    </dt>
    <dd>{children}</dd>
  </div>
);
const hasValue = (text: string) => text !== '-';
/** Renders texts that can be copied one by one. */
const renderCopyable = (texts: readonly string[]) =>
  texts.length
    ? texts.map((text, index) => (
        // Texts are not unique.
        <span key={index} className={styles.copyable}>
          <CopyableText text={text} />
        </span>
      ))
    : '-';

/** Basic data and channels of a company, in two columns if there is room. */
export function Overview({ company }: { company: ProspectCompany }) {
  const open = useOpenExternalUrl();
  const site = resolveCompanyWebsiteDisplay(company.website_url, company.domain);
  const { links, plain } = socialEntries(company);
  return (
    <Section title="公司概况">
      <div className={styles.overview}>
        <dl>
          <Line label="公司名称">{orDash(company.display_name)}</Line>
          <Line label="客户类型">{orDash(customerType(company.prospect_type))}</Line>
          {company.acquisition_role === 'extra' ? (
            <Line label="入库类型">其他相关公司 · 行业等条件匹配，但未满足联系人要求，不收取小鱼干</Line>
          ) : null}
          <Line label="官网">
            {site.href ? (
              <OutsideLink
                className={styles.link}
                href={site.href}
                onOpen={() => open(site.href, { unreachable: site.unreachable })}
              >
                {withSoftBreaks(site.label)}
              </OutsideLink>
            ) : (
              site.label
            )}
            {site.unreachable ? (
              <Tooltip content="该网址使用国内网络可能无法访问">
                <TriangleAlert
                  className={styles.warning}
                  size={14}
                  aria-label="该网址使用国内网络可能无法访问"
                />
              </Tooltip>
            ) : null}
          </Line>
          <Line label="员工规模">{orDash(company.employees)}</Line>
          <Line label="核心产业">{orDash(company.industry)}</Line>
          <Line label="国家">
            <span className={styles.country}>
              <CountryFlag code={company.country_code} />
              {countryName(company.country_code)}
            </span>
          </Line>
          <Line label="地址">{orDash(company.location)}</Line>
        </dl>
        <dl>
          <Line label="公司电话" Icon={Phone}>
            {renderCopyable([orDash(company.phone)].filter(hasValue))}
          </Line>
          <Line label="公司通用邮箱" Icon={Mail}>
            {renderCopyable(textsOf(company.email_addresses).filter(hasValue))}
          </Line>
          <Line label="公司标签">{orDash(textsOf(company.key_words).join(', '))}</Line>
          <Line label="社媒平台">
            {links.length
              ? links.map(({ label, text }, index) => (
                  <span key={label}>
                    {index ? ', ' : ''}
                    <OutsideLink className={styles.link} href={text} onOpen={() => open(text)}>
                      {label}
                    </OutsideLink>
                  </span>
                ))
              : '-'}
          </Line>
          {plain.map(({ label, text }) => (
            <Line key={label} label={label}>
              {text}
            </Line>
          ))}
        </dl>
      </div>
    </Section>
  );
}
