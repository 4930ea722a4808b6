import { useState } from 'react';
import { Button } from '@/design/controls/button';
import { GeneralFormField, GeneralTextInput } from '@/design/controls/field';
import { GeneralModal } from '@/design/controls/modal';
import { useToast } from '@/design/theme';
import { cleanPhoneText } from '@/design/values/phone-text';
import type { Invited } from '../api';
import { useOrgContext } from '../store';
import styles from './members.module.css';

const METHODS = {
  email: {
    label: '邮箱地址',
    hint: '通过邮箱邀请成员加入您的企业',
    placeholder: '请输入邮箱地址',
    type: 'normal',
    keyboardType: 'email-address',
    invited: (email: string): Invited => ({ email }),
  },
  phone: {
    label: '手机号码',
    hint: '通过手机号邀请成员加入您的企业',
    placeholder: '请输入手机号码',
    type: 'phone',
    keyboardType: 'phone-pad',
    invited: (phone: string): Invited => ({ phone: `86${cleanPhoneText(phone)}` }),
  },
} as const;
type Method = keyof typeof METHODS;

/** Invites members by e-mail or phone; stays open for further invitations. */
export function InviteMemberModal({ onClose, onInvited }: { onClose: () => void; onInvited: () => void }) {
  const inviteOrganizationUser = useOrgContext((state) => state.inviteOrganizationUser);
  const toast = useToast();
  const [texts, setTexts] = useState({ email: '', phone: '' });
  const [sending, setSending] = useState<Method | null>(null);
  const setText = (way: Method) => (text: string) => setTexts((now) => ({ ...now, [way]: text }));

  const send = async (way: Method) => {
    if (sending) return;
    const text = texts[way].trim();
    if (!text) return toast.error(METHODS[way].placeholder);
    setSending(way);
    const response = await inviteOrganizationUser(METHODS[way].invited(text));
    setSending(null);
    if (response.error !== undefined)
      return toast.showErrorNotice(response, { fallback: '邀请失败，请稍后重试' });
    toast.success('邀请已发送');
    setText(way)('');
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
        <div className={styles.ways}>
          {(['email', 'phone'] as const).map((way) => {
            const { label, hint, placeholder, type, keyboardType } = METHODS[way];
            return (
              <form
                key={way}
                noValidate
                onSubmit={(event) => {
                  event.preventDefault();
                  void send(way);
                }}
              >
                <GeneralFormField label={label} helperText={hint}>
                  <GeneralTextInput
                    type={type}
                    keyboardType={keyboardType}
                    value={texts[way]}
                    onChangeText={setText(way)}
                    placeholder={placeholder}
                    editable={sending !== way}
                  />
                </GeneralFormField>
                <Button type="submit" disabled={sending === way} aria-label={`发送邀请：${label}`}>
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
