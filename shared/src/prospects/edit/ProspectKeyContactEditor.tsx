import { UserPlus } from 'lucide-react';
import { useState } from 'react';
import { Button } from '@/design/controls/button';
import { COMPANY_EDIT_MAX_CONTACTS, type EditErrors } from './check';
import { ContactCard } from './ContactCard';
import type { KeyContactDraft } from './draft';
import styles from './edit.module.css';
import type { FormActions } from './use-edit-form';

interface Props {
  contacts: readonly KeyContactDraft[];
  errors: EditErrors;
  actions: FormActions;
}

/** The list of contacts in the form. */
export function ProspectKeyContactEditor({ contacts, errors, actions }: Props) {
  /** The contact whose removal must be confirmed. */
  const [confirming, setConfirming] = useState<string>();
  const [added, setAdded] = useState<string>();
  const listError = errors['contacts'];
  return (
    <section className={styles.contacts}>
      <header>
        <h3>关键联系人</h3>
        <Button
          size="small"
          Icon={UserPlus}
          className={styles.add}
          disabled={contacts.length >= COMPANY_EDIT_MAX_CONTACTS}
          onClick={() => setAdded(actions.addContact())}
        >
          新增联系人
        </Button>
      </header>
      {listError ? (
        <p className={styles.wrong} role="alert">
          {listError}
        </p>
      ) : null}
      {contacts.length ? null : <p className={styles.empty}>还没有联系人，点「新增联系人」补一个。</p>}
      {contacts.map((draft, index) => (
        <ContactCard
          key={draft.clientKey}
          draft={draft}
          position={index}
          errors={errors}
          actions={actions}
          isConfirmingRemoval={draft.clientKey === confirming}
          onConfirmingRemovalChange={setConfirming}
          isAdded={draft.clientKey === added}
        />
      ))}
    </section>
  );
}
