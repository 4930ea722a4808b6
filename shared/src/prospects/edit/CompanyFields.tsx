import type { KeyboardType } from '@/design/controls/input';
import type { EditErrors } from './check';
import type { CompanyEditDraft, CompanyField } from './draft';
import styles from './edit.module.css';
import { EditField } from './EditField';
import type { FormActions } from './use-edit-form';

interface Field {
  name: CompanyField;
  label: string;
  placeholder?: string;
  hint?: string;
  keyboardType?: KeyboardType;
  isList?: true;
  /** Validated when the field loses focus. */
  isChecked?: true;
}

export const WHATSAPP_EXAMPLE = '+1 415 555 2671 或 wa.me 链接';

const FIELDS: readonly Field[] = [
  { name: 'display_name', label: '公司名称', placeholder: '必填', isChecked: true },
  {
    name: 'website',
    label: '官网或域名',
    placeholder: 'acme.com 或 https://www.acme.com',
    keyboardType: 'url',
    isChecked: true,
  },
  { name: 'prospect_type', label: '客户类型' },
  { name: 'country_code', label: '国家 / 地区', placeholder: '例如 US / CN' },
  { name: 'employees', label: '员工规模' },
  { name: 'industry', label: '核心产业' },
  { name: 'location', label: '地址' },
  { name: 'phone', label: '公司电话' },
  {
    name: 'email_addresses',
    label: '公司通用邮箱',
    placeholder: 'sales@acme.com, info@acme.com',
    keyboardType: 'email-address',
    hint: '多个用逗号分隔；格式不对会即时提示。',
    isList: true,
    isChecked: true,
  },
  {
    name: 'key_words',
    label: '关键词',
    placeholder: 'switch, micro switch',
    hint: '多个用逗号分隔，重复会自动忽略。',
    isList: true,
  },
  {
    name: 'facebook',
    label: 'Facebook',
    placeholder: 'https://facebook.com/…',
    keyboardType: 'url',
    isChecked: true,
  },
  {
    name: 'linkedin',
    label: 'LinkedIn',
    placeholder: 'https://linkedin.com/company/…',
    keyboardType: 'url',
    isChecked: true,
  },
  {
    name: 'instagram',
    label: 'Instagram',
    placeholder: 'https://instagram.com/…',
    keyboardType: 'url',
    isChecked: true,
  },
  {
    name: 'whatsapp',
    label: 'WhatsApp',
    placeholder: WHATSAPP_EXAMPLE,
    keyboardType: 'url',
    isChecked: true,
  },
];

/** Shows only the first invalid entry of a list. */
const errorOf = (errors: EditErrors, field: CompanyField): string | undefined =>
  errors[field] ?? Object.entries(errors).find(([key]) => key.startsWith(`${field}.`))?.[1];

interface Props {
  draft: CompanyEditDraft;
  errors: EditErrors;
  actions: FormActions;
}

export const CompanyFields = ({ draft, errors, actions }: Props) => (
  <div className={styles.fields}>
    {FIELDS.map(({ name, isChecked, ...shown }) => (
      <EditField
        key={name}
        {...shown}
        required={name === 'display_name'}
        value={draft[name]}
        error={errorOf(errors, name)}
        onChange={(text) => actions.changeField(name, text)}
        onLeave={isChecked && (() => actions.leaveField(name))}
      />
    ))}
  </div>
);
