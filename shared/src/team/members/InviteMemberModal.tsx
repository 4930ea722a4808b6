import { useRef, useState } from 'react';
import { Button } from '@/design/controls/button';
import { GeneralFormField, GeneralTextInput } from '@/design/controls/field';
import { GeneralModal } from '@/design/controls/modal';
import { useToast } from '@/design/theme';
import { cleanPhoneText } from '@/design/values/phone-text';
import type { Invitee } from '../api';
import { useOrgContext } from '../store';
import styles from './members.module.css';

const METHODS = {
  email: {
    label: '邮箱地址',
    hint: '通过邮箱邀请成员加入您的企业',
    placeholder: '请输入邮箱地址',
    type: 'normal',
    keyboardType: 'email-address',
    toInvitee: (email: string): Invitee => ({ email }),
  },
  phone: {
    label: '手机号码',
    hint: '通过手机号邀请成员加入您的企业',
    placeholder: '请输入手机号码',
    type: 'phone',
    keyboardType: 'phone-pad',
    toInvitee: (phone: string): Invitee => ({ phone: `86${cleanPhoneText(phone)}` }),
  },
} as const;
/** A press that follows so soon belongs to a double click: the emptied field is then not reported as missing. */
const DOUBLE_PRESS_MS = 1000;
type Method = keyof typeof METHODS;

/** Invites members by e-mail or phone; stays open for further invitations. */
export function InviteMemberModal({ onClose, onInvited }: { onClose: () => void; onInvited: () => void }) {
  const inviteOrganizationUser = useOrgContext((state) => state.inviteOrganizationUser);
  const toast = useToast();
  const [texts, setTexts] = useState({ email: '', phone: '' });
  const [sending, setSending] = useState<Method | null>(null);
  const setText = (method: Method) => (text: string) =>
    setTexts((current) => ({ ...current, [method]: text }));

  const hasJustSent = useRef(false);
  const send = async (method: Method) => {
    if (sending) return;
    const text = texts[method].trim();
    if (!text) {
      if (!hasJustSent.current) toast.error(METHODS[method].placeholder);
      return;
    }
    setSending(method);
    const response = await inviteOrganizationUser(METHODS[method].toInvitee(text));
    setSending(null);
    if (response.error !== undefined)
      return toast.showErrorNotice(response, { fallback: '邀请失败，请稍后重试' });
    hasJustSent.current = true;
    setTimeout(() => (hasJustSent.current = false), DOUBLE_PRESS_MS);
    toast.success('邀请已发送');
    setText(method)('');
    onInvited();
  };
  return (
    <GeneralModal
      visible
      title="邀请新成员"
      width={480}
      showButton={false}
      onClose={onClose}
      formContent={
        <div className={styles.methods}>
          {(['email', 'phone'] as const).map((method) => {
            const { label, hint, placeholder, type, keyboardType } = METHODS[method];
            return (
              <form
                key={method}
                noValidate
                onSubmit={(event) => {
                  event.preventDefault();
                  void send(method);
                }}
              >
                <GeneralFormField label={label} helperText={hint}>
                  <GeneralTextInput
                    type={type}
                    keyboardType={keyboardType}
                    value={texts[method]}
                    onChangeText={setText(method)}
                    placeholder={placeholder}
                    editable={sending !== method}
                  />
                </GeneralFormField>
                <Button type="submit" disabled={sending === method} aria-label={`发送邀请：${label}`}>
                  发送邀请
                </Button>
              </form>
            );
          })}
        </div>
      }
    />
  );
}
