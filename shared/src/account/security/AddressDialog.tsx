import { useStore } from 'zustand';
import { Button } from '@/design/controls/button';
import { GeneralFormField } from '@/design/controls/field';
import { GeneralInput } from '@/design/controls/input';
import { GeneralModal } from '@/design/controls/modal';
import { OTP_LENGTH } from '@/design/controls/otp';
import { Form } from '@/design/screen';
import { useNavigationContext } from '@/navigation/navigation-context';
import type { AddressState, AddressStore } from './address-store';
import { CodeField, FIELD } from './CodeField';
import { maskEmail, maskPhone } from './masks';
import styles from './security.module.css';

const TEXTS = {
  email: {
    bound: { title: '解绑当前邮箱', submit: '确认解绑', busy: '解绑中...' },
    new: { title: '绑定邮箱', submit: '确认绑定', busy: '绑定中...' },
    field: '邮箱地址',
    hint: '请输入邮箱地址',
    keyboard: 'email-address',
  },
  phone: {
    bound: { title: '验证当前手机号', submit: '下一步', busy: '验证中...' },
    new: { title: '绑定新手机号', submit: '确认绑定', busy: '绑定中...' },
    field: '新手机号',
    hint: '请输入手机号',
    keyboard: 'phone-pad',
  },
} as const;

/** The dialog for changing the phone number or e-mail address, with a form for each step. */
export function AddressDialog({ store, fromBottom = false }: { store: AddressStore; fromBottom?: boolean }) {
  const state = useStore(store);
  const { kind, step, close } = state;
  return (
    <GeneralModal
      visible={kind !== null}
      onClose={close}
      title={kind ? TEXTS[kind][step].title : ''}
      width={420}
      fromBottom={fromBottom}
      showButton={false}
      formContent={kind ? <AddressForm key={step} {...state} kind={kind} /> : null}
    />
  );
}

function AddressForm(props: AddressState & { kind: 'email' | 'phone' }) {
  const { kind, step, address, code, codeError, wait, isSubmitting } = props;
  const user = useNavigationContext((state) => state.userInfo);
  const texts = TEXTS[kind];
  const isNew = step === 'new';
  const isReady = code.length === OTP_LENGTH && !(isNew && !address.trim());
  return (
    <Form
      onSubmit={() => (isReady ? props.submit() : undefined)}
      buttons={
        <Button type="submit" tone="primary" className={styles.submit} disabled={isSubmitting || !isReady}>
          {isSubmitting ? texts[step].busy : texts[step].submit}
        </Button>
      }
    >
      {isNew ? (
        <GeneralFormField label={texts.field} required>
          <GeneralInput
            {...FIELD}
            type={kind === 'phone' ? 'phone' : 'normal'}
            keyboardType={texts.keyboard}
            value={address}
            onChangeText={props.setAddress}
            placeholder={texts.hint}
            // oxlint-disable-next-line jsx-a11y/no-autofocus -- the first thing to be typed in this form
            autoFocus
          />
        </GeneralFormField>
      ) : (
        <p className={styles.bound}>
          {kind === 'phone' ? `+86 ${maskPhone(user?.phone)}` : maskEmail(user?.email)}
        </p>
      )}
      <CodeField
        value={code}
        onChange={props.setCode}
        wait={wait}
        onSend={props.sendCode}
        cannotSend={isNew && !address.trim()}
        error={codeError}
      />
    </Form>
  );
}
