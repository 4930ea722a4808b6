import { useStore } from 'zustand';
import { Button } from '@/design/controls/button';
import { GeneralModal, type GeneralModalProps } from '@/design/controls/modal';
import { SegmentedControl } from '@/design/controls/segments';
import { Form } from '@/design/screen';
import { useNavigationContext } from '@/navigation/navigation-context';
import { CodeField } from './CodeField';
import { canContinue, type DeletionStore } from './deletion-store';
import { maskEmail, maskPhone } from './masks';
import styles from './security.module.css';

const WARNING = '⚠️ 此操作将永久删除您的账号及所有相关数据，且无法恢复，请谨慎操作。';
const PHONE_WARNING = '⚠️ 注销账号后，您的所有数据将被永久删除且无法恢复，请谨慎操作！';
const FINAL_TITLE = '确认注销账号？';
const FINAL_CONFIRMATION: Partial<GeneralModalProps> = {
  title: FINAL_TITLE,
  description: (
    <span className={styles.danger}>此操作不可撤销，您的账号及所有数据将被永久删除，确定要继续吗？</span>
  ),
  singleButton: true,
  confirmButtonColor: 'var(--c-bg-1)',
  confirmTextColor: 'var(--c-red-dark)',
  confirmBorderColor: 'var(--c-red-dark)',
};
/** Has its own heading, and therefore no close button, but a cancel button. */
const FINAL_CONFIRMATION_ON_PHONE: Partial<GeneralModalProps> = {
  accessibilityLabel: FINAL_TITLE,
  width: 350,
  description: (
    <>
      <h2 className={styles.lastQuestion}>{FINAL_TITLE}</h2>
      此操作不可撤销，您的所有数据将被永久删除。确定要继续吗？
    </>
  ),
  confirmButtonColor: 'var(--c-red-dark)',
  confirmTextColor: '#fff',
};
const METHODS = [
  { value: 'phone', label: '手机验证' },
  { value: 'email', label: '邮箱验证' },
] as const;
const TEXTS = {
  phone: {
    label: '手机验证码',
    hint: '请输入手机验证码',
    unbound: '未绑定手机号',
    first: '请先绑定手机',
    mask: maskPhone,
  },
  email: {
    label: '邮箱验证码',
    hint: '请输入邮箱验证码',
    unbound: '未绑定邮箱',
    first: '请先绑定邮箱',
    mask: maskEmail,
  },
};

/** The dialogs for deleting the account: a code, then a final confirmation. */
export function DeletionDialog({
  store,
  fromBottom = false,
}: {
  store: DeletionStore;
  fromBottom?: boolean;
}) {
  const state = useStore(store);
  const { isOpen, isConfirming, isDeleting } = state;
  return (
    <>
      <GeneralModal
        visible={isOpen}
        onClose={state.close}
        closable={!isDeleting}
        title="注销账号"
        width={440}
        fromBottom={fromBottom}
        showButton={false}
        formContent={<CodeForm store={store} isPhone={fromBottom} />}
      />
      <GeneralModal
        visible={isOpen && isConfirming}
        onClose={state.goBack}
        closable={!isDeleting}
        type="confirm"
        confirmText={isDeleting ? '注销中...' : '确认注销'}
        confirmDisabled={isDeleting}
        onConfirm={state.confirm}
        {...(fromBottom ? FINAL_CONFIRMATION_ON_PHONE : FINAL_CONFIRMATION)}
      />
    </>
  );
}

function CodeForm({ store, isPhone }: { store: DeletionStore; isPhone: boolean }) {
  const state = useStore(store);
  const { method, codes } = state;
  const address = useNavigationContext(({ userInfo }) => userInfo?.[method]);
  const texts = TEXTS[method];
  // On phones the button is enabled and then shows what is missing.
  const canEnterCode = isPhone || Boolean(address);
  return (
    <Form
      onSubmit={() => (canContinue(state) ? state.continue() : undefined)}
      buttons={
        <Button type="submit" className={styles.submit} disabled={!canContinue(state)}>
          {isPhone ? '确认注销' : '下一步'}
        </Button>
      }
    >
      <p className={styles.danger} data-boxed={isPhone || undefined}>
        {isPhone ? PHONE_WARNING : WARNING}
      </p>
      <SegmentedControl label="验证方式" segments={METHODS} value={method} onChange={state.setMethod} fills />
      <div className={styles.codeWithHint}>
        <CodeField
          key={method}
          label={texts.label}
          hidesLabel={isPhone}
          placeholder={canEnterCode ? texts.hint : texts.unbound}
          value={codes[method]}
          onChange={(code) => state.setCode(method, code)}
          wait={method === 'phone' ? state.phoneWait : state.emailWait}
          onSend={() => state.sendCode(method)}
          editable={canEnterCode}
          cannotSend={!canEnterCode}
          sendText={canEnterCode ? undefined : '未绑定'}
        />
        <p>{address ? `验证码将发送到 ${texts.mask(address)}` : texts.first}</p>
      </div>
    </Form>
  );
}
