import { Trash2 } from 'lucide-react';
import { memo, useRef } from 'react';
import type { KeyboardType } from '@/design/controls/input';
import { formatUtcToLocal } from '@/platform/time';
import { useOnceWhen } from '@/platform/use-once-when';
import statusStyles from '../contacts/status.module.css';
import type { EditErrors } from './check';
import { WHATSAPP_EXAMPLE } from './CompanyFields';
import type { ContactField, KeyContactDraft } from './draft';
import styles from './edit.module.css';
import { EditField } from './EditField';
import type { FormActions } from './use-edit-form';

interface Field {
  name: ContactField;
  label: string;
  placeholder?: string;
  keyboardType?: KeyboardType;
}
const FIELDS: readonly Field[] = [
  { name: 'name', label: '姓名' },
  { name: 'title', label: '职位' },
  { name: 'email', label: '邮箱', placeholder: 'jane@acme.com', keyboardType: 'email-address' },
  { name: 'phone', label: '手机号' },
  { name: 'linkedin', label: 'LinkedIn', placeholder: 'https://www.linkedin.com/in/…', keyboardType: 'url' },
  { name: 'whatsapp', label: 'WhatsApp', placeholder: WHATSAPP_EXAMPLE, keyboardType: 'url' },
];

interface Props {
  draft: KeyContactDraft;
  position: number;
  errors: EditErrors;
  actions: FormActions;
  /** The next press confirms its removal. */
  isConfirmingRemoval: boolean;
  /** Receives the key of the contact whose removal is to be confirmed; undefined if none. */
  onConfirmingRemovalChange: (clientKey: string | undefined) => void;
  /** Just added; its first field gets the focus. */
  isAdded: boolean;
}

/** Memoized: only the card of the changed field renders again. */
export const ContactCard = memo(function ContactCard(props: Props) {
  const { draft, position, errors, actions, isConfirmingRemoval, onConfirmingRemovalChange, isAdded } = props;
  const number = position + 1;
  const card = useRef<HTMLElement>(null);
  useOnceWhen(isAdded, () => card.current?.querySelector('input')?.focus());
  return (
    <article ref={card} className={styles.contact} aria-label={`联系人 ${number}`}>
      <header>
        <h4>联系人 {number}</h4>
        {isConfirmingRemoval ? (
          <>
            <button
              type="button"
              className={styles.remove}
              aria-label={`确认删除联系人 ${number}`}
              onClick={() => {
                onConfirmingRemovalChange(undefined);
                actions.removeContact(position);
              }}
            >
              确认删除
            </button>
            <button type="button" onClick={() => onConfirmingRemovalChange(undefined)}>
              取消
            </button>
          </>
        ) : (
          <button
            type="button"
            className={styles.remove}
            aria-label={`删除联系人 ${number}`}
            onClick={() => onConfirmingRemovalChange(draft.clientKey)}
          >
            <Trash2 size={14} aria-hidden />
            删除
          </button>
        )}
      </header>
      <div className={styles.fields}>
        {FIELDS.map(({ name, ...shown }) => (
          <EditField
            key={name}
            {...shown}
            height={40}
            value={draft[name]}
            error={errors[`contacts.${draft.clientKey}.${name}`]}
            onChange={(text) => actions.changeContact(position, name, text)}
          />
        ))}
      </div>
      <p className={styles.states}>
        <VerificationStatus
          name="邮箱"
          status={draft.emailStatus}
          time={draft.emailVerifiedAt}
          labels={EMAIL_LABELS}
        />
        <VerificationStatus
          name="WhatsApp"
          status={draft.whatsappStatus}
          time={draft.whatsappCheckedAt}
          labels={WHATSAPP_LABELS}
        />
      </p>
    </article>
  );
});

type StatusLabels = readonly [valid: string, invalid: string, other: string];
const EMAIL_LABELS: StatusLabels = ['验证有效', '无效邮箱', '未验证'];
const WHATSAPP_LABELS: StatusLabels = ['已确认 WhatsApp', '该号码未注册 WhatsApp', '校验未确认'];

function VerificationStatus({
  name,
  status,
  time,
  labels,
}: {
  name: string;
  status: string;
  time: string;
  labels: StatusLabels;
}) {
  const [valid, invalid, other] = labels;
  const label = status === 'valid' ? valid : status === 'invalid' ? invalid : other;
  return (
    <span className={`${styles.state} ${statusStyles.statusColor}`} data-status={status}>
      {name}：{label}
      {time ? ` · ${formatUtcToLocal(time) || time}` : null}
    </span>
  );
}
