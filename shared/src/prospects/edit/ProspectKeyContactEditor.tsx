import { UserPlus } from 'lucide-react';
import { useState } from 'react';
import { Button } from '@/design/controls/button';
import { COMPANY_EDIT_MAX_CONTACTS, type EditErrors } from './check';
import { ContactCard } from './ContactCard';
import type { KeyContactDraft } from './draft';
import styles from './edit.module.css';
import type { FormWork } from './use-edit-form';

interface Props {
  contacts: readonly KeyContactDraft[];
  errors: EditErrors;
  work: FormWork;
}

/** The people of a company, each to be corrected, added or removed. */
export function ProspectKeyContactEditor({ contacts, errors, work }: Props) {
  /** Whose removal waits for a second press. */
  const [asked, setAsked] = useState<string>();
  const [added, setAdded] = useState<string>();
  const listError = errors['contacts'];
  return (
    <section className={styles.people}>
      <header>
        <h3>关键联系人</h3>
        <Button
          size="small"
          Icon={UserPlus}
          className={styles.add}
          disabled={contacts.length >= COMPANY_EDIT_MAX_CONTACTS}
          onClick={() => setAdded(work.addContact())}
        >
          新增联系人
        </Button>
      </header>
      {listError ? (
        <p className={styles.wrong} role="alert">
          {listError}
        </p>
      ) : null}
      {contacts.length ? null : <p className={styles.nobody}>还没有联系人，点「新增联系人」补一个。</p>}
      {contacts.map((draft, position) => (
        <ContactCard
          key={draft.clientKey}
          draft={draft}
          position={position}
          errors={errors}
          work={work}
          isAsked={draft.clientKey === asked}
          onAsk={setAsked}
          isAdded={draft.clientKey === added}
        />
      ))}
    </section>
  );
}
