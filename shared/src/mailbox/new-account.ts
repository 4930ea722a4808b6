import { validateEmail } from '@/design/values/email-address';
import type { NewEmailAccount } from './api';

export interface NewAccountForm {
  provider: string | null;
  address: string;
  code: string;
}
export const EMPTY_FORM: NewAccountForm = { provider: null, address: '', code: '' };

export const INVALID_ADDRESS = '请输入正确的邮箱格式';

/** The error text for the form, or null. */
export const checkNewAccount = ({ provider, address, code }: NewAccountForm): string | null =>
  provider === null || !address || !code
    ? '请填写所有必填项'
    : validateEmail(address)
      ? null
      : INVALID_ADDRESS;

export const toNewAccount = (
  { address, code }: NewAccountForm,
  provider: NewEmailAccount['email_provider_id'],
): NewEmailAccount => ({
  email_provider_id: provider,
  email: address,
  imap_username: address,
  imap_secret: code,
});
