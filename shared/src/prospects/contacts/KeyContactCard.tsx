import { Link2, Mail, Phone } from 'lucide-react';
import { IconButton } from '@/design/controls/button';
import { useOpenExternalUrl } from '@/design/controls/external-link';
import { CopyableText } from '@/design/controls/text';
import type { KeyContactCardProps } from '../profile/props';
import styles from './contacts.module.css';

const known = (text: string | undefined): string => (text === '-' ? '' : (text ?? ''));

/** Somebody at a company, with the ways to reach them that are known. */
export function KeyContactCard({ contact, surfaceBackground }: KeyContactCardProps) {
  const open = useOpenExternalUrl();
  const { name, title, linkedin, email_status, email_locked } = contact;
  const email = email_locked ? '' : known(contact.email);
  const phone = known(contact.phone_raw) || known(contact.phone);
  return (
    <article className={styles.person} style={{ background: surfaceBackground }}>
      <div className={styles.who}>
        <span className={styles.face} aria-hidden>
          {name.charAt(0)}
        </span>
        <div>
          <strong>{name}</strong>
          <p>{title}</p>
        </div>
        {linkedin ? (
          <IconButton Icon={Link2} label={`${name} 的职业主页`} onClick={() => open(linkedin)} />
        ) : null}
      </div>
      {email ? (
        <p className={styles.way}>
          <Mail size={13} aria-hidden />
          <CopyableText text={email} />
          {email_status === 'valid' ? <span className={styles.valid}>已验证</span> : null}
        </p>
      ) : null}
      {phone ? (
        <p className={styles.way}>
          <Phone size={13} aria-hidden />
          <CopyableText text={phone} />
        </p>
      ) : null}
    </article>
  );
}
