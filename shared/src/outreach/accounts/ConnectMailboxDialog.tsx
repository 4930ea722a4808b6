import { ArrowRight, CircleHelp } from 'lucide-react';
import { useEffect, useState } from 'react';
import { formatOpsApiError } from '@/core/errors';
import type { FailedResult } from '@/core/http/api-result';
import { isPermanentRefusal } from '@/core/http/lost-response';
import { serviceWebAddress } from '@/core/web-address';
import { Button } from '@/design/controls/button';
import { useOpenExternalUrl } from '@/design/controls/external-link';
import { GeneralFormField, GeneralTextInput } from '@/design/controls/field';
import { pasteSecret } from '@/design/controls/input/paste-as';
import { FormDialog } from '@/design/controls/modal';
import { scrollIntoViewRef } from '@/design/controls/scroll/scroll-to-error';
import { Form } from '@/design/screen';
import { showGlobalToast } from '@/design/theme';
import { trimmedText } from '@/platform/read-value';
import { connectOutreachEmailAccount } from '../calls/accounts';
import styles from './accounts.module.css';
import { checkConnectForm, createEmptyForm, toConnectRequest, withAddress } from './connect-form';

const HOSTED_MAILBOX_TUTORIAL_URL = '/blog/zhi-neng-hong-da-zhu-shou-zen-yao-yong/#四个框分别填什么';
const HINT =
  '系统会自动使用邮箱地址作为 IMAP / SMTP 账号，固定使用 SSL 加密，授权码会同时用于 IMAP 和 SMTP。填写常用邮箱地址后会自动填入对应的 Host 和端口，也可以手动修改。';

/** Only a refusal explains what is wrong with the mailbox; a busy or broken service says nothing about it. */
function failureText(response: FailedResult): string {
  // A refused login is reported with a success status.
  const isRefused = response.status < 400 || isPermanentRefusal(response.status);
  const refusal = isRefused ? (response.data as { message?: unknown } | null | undefined) : null;
  if (!refusal) return formatOpsApiError(response, '连接失败');
  // The formatter shows a text with words such as "IMAP" only as the fallback. It would prefer the general text in
  // `response.error`, so it gets only the body.
  return formatOpsApiError(refusal, trimmedText(refusal.message) || '连接失败');
}

/** Mount only while open: closing must discard the input, above all the authorisation code. */
export function ConnectMailboxDialog({
  onClose,
  onConnected,
}: {
  onClose: () => void;
  onConnected: () => unknown;
}) {
  const [form, setForm] = useState(createEmptyForm);
  const [failure, setFailure] = useState('');
  const [isBusy, setBusy] = useState(false);
  const openUrl = useOpenExternalUrl();
  const set = (field: keyof typeof form) => (text: string) =>
    setForm((current) => ({ ...current, [field]: text }));

  const problem = checkConnectForm(form);
  // Once everything is filled in, the text from the last attempt no longer applies.
  useEffect(() => {
    if (!problem) setFailure('');
  }, [problem]);
  const showFailure = (message: string) => {
    setFailure(message);
    showGlobalToast(message, 'error');
  };
  const connect = async () => {
    if (problem) return showFailure(problem);
    setFailure('');
    setBusy(true);
    const response = await connectOutreachEmailAccount(toConnectRequest(form));
    setBusy(false);
    if (response.error !== undefined) return showFailure(failureText(response));
    showGlobalToast('IMAP 账号已绑定', 'success');
    onClose();
    void onConnected();
  };

  return (
    <FormDialog
      visible
      title="添加新的托管邮箱"
      width={520}
      onClose={() => {
        if (!isBusy) onClose();
      }}
    >
      <Form
        hasStickyFooter
        onSubmit={() => (isBusy ? undefined : connect())}
        buttons={
          <Button type="submit" tone="primary" disabled={isBusy} className={styles.connect}>
            {isBusy ? '连接中...' : '连接'}
          </Button>
        }
      >
        <div className={styles.callout}>
          <CircleHelp size={16} aria-hidden />
          <strong>如何配置托管邮箱?</strong>
          <Button
            size="small"
            tone="quiet"
            onClick={() => openUrl(serviceWebAddress(HOSTED_MAILBOX_TUTORIAL_URL))}
          >
            查看教程
            <ArrowRight size={14} aria-hidden />
          </Button>
        </div>
        <p className={styles.hint}>{HINT}</p>
        {failure ? (
          <p ref={scrollIntoViewRef} className={styles.failure} role="alert">
            {failure}
          </p>
        ) : null}
        <GeneralFormField label="邮箱地址" required>
          <GeneralTextInput
            value={form.emailAddress}
            onChangeText={(text) => setForm((current) => withAddress(current, text))}
            placeholder="例如：sales@company.com"
            keyboardType="email-address"
          />
        </GeneralFormField>
        <Server
          kind="IMAP"
          host={form.imapHost}
          port={form.imapPort}
          usualPort="993"
          onChangeHost={set('imapHost')}
          onChangePort={set('imapPort')}
        />
        <Server
          kind="SMTP"
          host={form.smtpHost}
          port={form.smtpPort}
          usualPort="465"
          onChangeHost={set('smtpHost')}
          onChangePort={set('smtpPort')}
        />
        <GeneralFormField label="授权码" required>
          <GeneralTextInput
            value={form.authCode}
            onChangeText={set('authCode')}
            placeholder="邮箱后台生成的授权码"
            secureTextEntry
            webDomProps={{ onPaste: pasteSecret }}
          />
        </GeneralFormField>
      </Form>
    </FormDialog>
  );
}

interface ServerProps {
  kind: 'IMAP' | 'SMTP';
  host: string;
  port: string;
  usualPort: string;
  onChangeHost: (host: string) => void;
  onChangePort: (port: string) => void;
}
const Server = ({ kind, host, port, usualPort, onChangeHost, onChangePort }: ServerProps) => (
  <GeneralFormField label={`${kind} Host`} required>
    <div className={styles.server}>
      <GeneralTextInput
        value={host}
        onChangeText={onChangeHost}
        placeholder={`例如：${kind.toLowerCase()}.company.com`}
        keyboardType="url"
      />
      <GeneralTextInput
        value={port}
        onChangeText={onChangePort}
        placeholder={usualPort}
        keyboardType="number-pad"
        accessibilityLabel={`${kind} 端口`}
        style={{ flex: '0 0 88px' }}
      />
    </div>
  </GeneralFormField>
);
