import { Link2, Mail, Phone } from 'lucide-react';
import { Button, IconButton } from '@/design/controls/button';
import { useOpenExternalUrl } from '@/design/controls/external-link';
import { PointsCoin } from '@/design/icons-product';
import { Section } from '@/design/screen';
import type { ProspectCompany, RawContact } from '@/prospects/data/company';
import styles from './company.module.css';
import { Copyable } from './Copyable';

const USUAL_PRICE = 50;

interface Props {
  company: ProspectCompany;
  /** A shared company is only read. */
  canAsk: boolean;
  /** Sends the assistant out to look for people; null while an answer runs. */
  onFind: (() => void) | null;
}

/** Whom to talk to at a company, or the offer to find out. */
export function CompanyPeople({ company, onFind, canAsk }: Props) {
  const people = Array.isArray(company.key_contact) ? company.key_contact : [];
  if (people.length)
    return (
      <Section title="联系人" count={people.length}>
        <ul className={styles.people}>
          {people.map((person, at) => (
            <Person key={person.contact_uid ?? at} person={person} />
          ))}
        </ul>
      </Section>
    );
  return (
    <Section title="联系人">
      <div className={styles.nobody}>
        <strong>{company.company_empty ? '联系人已挖掘' : '联系人待挖掘'}</strong>
        {company.company_empty ? (
          <p>已对该公司进行全网联系人挖掘，暂未发现可用的关键联系人。</p>
        ) : canAsk ? (
          <>
            <p>挖掘该公司的关键联系人将会产生小鱼干消耗，如果没有找到将不消耗小鱼干。</p>
            <Button size="small" disabled={!onFind} onClick={() => onFind?.()}>
              挖掘联系人
              <PointsCoin size={16} />
              {company.unlock_contacts_unit_points ?? USUAL_PRICE}
            </Button>
          </>
        ) : null}
      </div>
    </Section>
  );
}

function Person({ person }: { person: RawContact }) {
  const open = useOpenExternalUrl();
  const { name, title, email, email_status, email_locked, phone, linkedin } = person;
  return (
    <li>
      <div className={styles.who}>
        <span className={styles.face} aria-hidden>
          {name?.charAt(0) ?? '?'}
        </span>
        <div>
          <strong>{name || '姓名未知'}</strong>
          <p>{title || '未找到职位信息'}</p>
        </div>
        {linkedin ? (
          <IconButton Icon={Link2} label={`${name ?? ''}的职业主页`} onClick={() => open(linkedin)} />
        ) : null}
      </div>
      {email && !email_locked ? (
        <p className={styles.way}>
          <Mail size={13} aria-hidden />
          <Copyable text={email} />
          {email_status === 'valid' ? <span className={styles.valid}>已验证</span> : null}
        </p>
      ) : null}
      {phone ? (
        <p className={styles.way}>
          <Phone size={13} aria-hidden />
          <Copyable text={phone} />
        </p>
      ) : null}
    </li>
  );
}
