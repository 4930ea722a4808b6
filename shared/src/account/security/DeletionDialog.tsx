import { useStore } from 'zustand';
import { Button } from '@/design/controls/button';
import { GeneralModal, type GeneralModalProps } from '@/design/controls/modal';
import { SegmentedControl } from '@/design/controls/segments';
import { Form } from '@/design/screen';
import { useNavigationContext } from '@/navigation/navigation-context';
import { CodeField } from './CodeField';
import { canGoOn, type DeletionStore } from './deletion-store';
import { maskEmail, maskPhone } from './masks';
import styles from './security.module.css';

const WARNING = '⚠️ 此操作将永久删除您的账号及所有相关数据，且无法恢复，请谨慎操作。';
const PHONE_WARNING = '⚠️ 注销账号后，您的所有数据将被永久删除且无法恢复，请谨慎操作！';
const LAST_QUESTION = '确认注销账号？';
const LAST: Partial<GeneralModalProps> = {
  title: LAST_QUESTION,
  description: (
    <span className={styles.danger}>此操作不可撤销，您的账号及所有数据将被永久删除，确定要继续吗？</span>
  ),
  singleButton: true,
  confirmButtonColor: 'var(--c-bg-1)',
  confirmTextColor: 'var(--c-red-dark)',
  confirmBorderColor: 'var(--c-red-dark)',
};
/** On a phone there is no corner to close it by: a button leads back. */
const LAST_ON_PHONE: Partial<GeneralModalProps> = {
  accessibilityLabel: LAST_QUESTION,
  width: 350,
  description: (
    <>
      <h2 className={styles.lastQuestion}>{LAST_QUESTION}</h2>
      此操作不可撤销，您的所有数据将被永久删除。确定要继续吗？
    </>
  ),
  confirmButtonColor: 'var(--c-red-dark)',
  confirmTextColor: '#fff',
};
const WAYS = [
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

/** The way out for good: a code, and one last question. */
export function DeletionDialog({
  store,
  fromBottom = false,
}: {
  store: DeletionStore;
  fromBottom?: boolean;
}) {
  const state = useStore(store);
  const { isOpen, asksAgain, isDeleting } = state;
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
        visible={isOpen && asksAgain}
        onClose={state.goBack}
        closable={!isDeleting}
        type="confirm"
        confirmText={isDeleting ? '注销中...' : '确认注销'}
        confirmDisabled={isDeleting}
        onConfirm={state.confirm}
        {...(fromBottom ? LAST_ON_PHONE : LAST)}
      />
    </>
  );
}

function CodeForm({ store, isPhone }: { store: DeletionStore; isPhone: boolean }) {
  const state = useStore(store);
  const { shown, codes } = state;
  const address = useNavigationContext(({ userInfo }) => userInfo?.[shown]);
  const texts = TEXTS[shown];
  // On a phone a press on the button says what is missing.
  const isOpen = isPhone || Boolean(address);
  return (
    <Form
      onSubmit={() => (canGoOn(state) ? state.goOn() : undefined)}
      buttons={
        <Button type="submit" className={styles.deed} disabled={!canGoOn(state)}>
          {isPhone ? '确认注销' : '下一步'}
        </Button>
      }
    >
      <p className={styles.danger} data-boxed={isPhone || undefined}>
        {isPhone ? PHONE_WARNING : WARNING}
      </p>
      <SegmentedControl label="验证方式" segments={WAYS} value={shown} onChange={state.show} fills />
      <div className={styles.codeWithHint}>
        <CodeField
          key={shown}
          label={texts.label}
          hidesLabel={isPhone}
          placeholder={isOpen ? texts.hint : texts.unbound}
          value={codes[shown]}
          onChange={(code) => state.setCode(shown, code)}
          wait={shown === 'phone' ? state.phoneWait : state.emailWait}
          onSend={() => state.sendCode(shown)}
          editable={isOpen}
          cannotSend={!isOpen}
          sendText={isOpen ? undefined : '未绑定'}
        />
        <p>{address ? `验证码将发送到 ${texts.mask(address)}` : texts.first}</p>
      </div>
    </Form>
  );
}
