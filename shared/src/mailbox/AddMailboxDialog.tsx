import { validateEmail } from '@/design/values/email-address';
import { Eye, EyeOff } from 'lucide-react';
import { useEffect, useState } from 'react';
import { Button, IconButton } from '@/design/controls/button';
import { GeneralFormField, GeneralTextInput } from '@/design/controls/field';
import { pasteSecret } from '@/design/controls/input/paste-as';
import { LoadFailure, Spinner } from '@/design/controls/loading';
import { FormDialog } from '@/design/controls/modal';
import { GeneralSelect } from '@/design/controls/select';
import { Form } from '@/design/screen';
import styles from './management.module.css';
import { INVALID_ADDRESS, type NewAccountForm } from './new-account';
import { useEmailContext } from './use-mails';

interface AddMailboxDialogProps {
  open: boolean;
  form: NewAccountForm;
  isBusy: boolean;
  onChange: (change: Partial<NewAccountForm>) => void;
  onClose: () => void;
  onSubmit: () => unknown;
}

/** The dialog for adding a mailbox. The parent holds the form, so that the input survives closing. */
export const AddMailboxDialog = ({ open, onClose, ...fields }: AddMailboxDialogProps) => (
  <FormDialog visible={open} title="添加邮箱" width={440} onClose={onClose}>
    <Fields {...fields} />
  </FormDialog>
);

/** Addresses and codes must not be autocorrected. */
const NO_CORRECTION = { autoCorrect: 'off', spellCheck: false };

function Fields({ form, isBusy, onChange, onSubmit }: Omit<AddMailboxDialogProps, 'open' | 'onClose'>) {
  const [showsCode, setShowsCode] = useState(false);
  const isMalformed = form.address !== '' && !validateEmail(form.address);
  return (
    <Form
      onSubmit={() => (isBusy ? undefined : onSubmit())}
      buttons={
        <Button type="submit" tone="primary" disabled={isBusy} aria-label="添加">
          {isBusy ? <Spinner size={16} color="currentColor" /> : '添加'}
        </Button>
      }
    >
      <GeneralFormField label="邮箱类型" required>
        <Providers value={form.provider} onChange={(provider) => onChange({ provider })} />
      </GeneralFormField>
      <GeneralFormField label="邮箱地址" required hasError={isMalformed} errorText={INVALID_ADDRESS}>
        <GeneralTextInput
          value={form.address}
          onChangeText={(address) => onChange({ address })}
          placeholder="请输入邮箱地址"
          keyboardType="email-address"
          webDomProps={NO_CORRECTION}
        />
      </GeneralFormField>
      <GeneralFormField label="授权码" required>
        <div className={styles.code}>
          <GeneralTextInput
            value={form.code}
            onChangeText={(code) => onChange({ code })}
            placeholder="请输入授权码"
            secureTextEntry={!showsCode}
            webDomProps={{ ...NO_CORRECTION, onPaste: pasteSecret }}
          />
          <IconButton
            Icon={showsCode ? EyeOff : Eye}
            label={showsCode ? '隐藏授权码' : '显示授权码'}
            onClick={() => setShowsCode(!showsCode)}
          />
        </div>
      </GeneralFormField>
    </Form>
  );
}

function Providers({ value, onChange }: { value: string | null; onChange: (value: string) => void }) {
  const providers = useEmailContext((state) => state.emailProviders);
  const refresh = useEmailContext((state) => state.refreshEmailProviders);
  const [hasFailed, setFailed] = useState(false);
  const loadProviders = async () => {
    setFailed(false);
    setFailed((await refresh()).error !== undefined);
  };
  const isMissing = providers.length === 0;
  // oxlint-disable-next-line react-hooks/exhaustive-deps -- once, if the page could not read them
  useEffect(() => void (isMissing && loadProviders()), []);
  return hasFailed && isMissing ? (
    <LoadFailure text="邮箱类型加载失败" onRetry={loadProviders} />
  ) : (
    <GeneralSelect
      value={value}
      options={providers.map(({ id, name }) => ({ value: String(id), label: name }))}
      onChange={onChange}
      placeholder="请选择邮箱类型"
    />
  );
}
