import { validateEmail } from '@/design/values/email-address';
import type { NewEmailAccount } from './api';

export interface NewAccountForm {
  provider: string | null;
  address: string;
  code: string;
}
export const EMPTY_FORM: NewAccountForm = { provider: null, address: '', code: '' };

export const MALFORMED = '请输入正确的邮箱格式';

/** What is wrong with the form; it is sent as it was typed. */
export const checkNewAccount = ({ provider, address, code }: NewAccountForm): string | null =>
  provider === null || !address || !code ? '请填写所有必填项' : validateEmail(address) ? null : MALFORMED;

export const toNewAccount = (
  { address, code }: NewAccountForm,
  provider: NewEmailAccount['email_provider_id'],
): NewEmailAccount => ({
  email_provider_id: provider,
  email: address,
  imap_username: address,
  imap_secret: code,
});
