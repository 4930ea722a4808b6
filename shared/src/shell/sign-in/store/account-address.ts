import { validateEmail } from '@/design/values/email-address';
import { cleanPhoneText } from '@/design/values/phone-text';
import type { AccountAddress } from '@/core/auth';
import { isPasswordLoginEmail } from '../must-bind-phone';
import { COUNTRY_CODE, type LoginForm, type LoginMethod } from './login-state';

export const validatePhone = (text: string): boolean => /^1[3-9]\d{9}$/.test(text);

/** Removes spaces and other formatting from a pasted phone number or e-mail address. */
export const cleanAccountText = (method: LoginMethod, text: string): string =>
  method === 'email' ? text.replace(/\s/g, '') : cleanPhoneText(text);

export const accountAddress = (method: LoginMethod, { email, phone }: LoginForm): AccountAddress =>
  method === 'email' ? { type: method, email } : { type: method, phone: COUNTRY_CODE + phone };

/** The error text for the typed address, or undefined if it is valid. */
export function addressError(method: LoginMethod, { email, phone }: LoginForm): string | undefined {
  if (method === 'email') return validateEmail(email) ? undefined : '请输入有效的邮箱地址';
  return validatePhone(phone) ? undefined : '请输入有效的手机号码';
}

/** Whether the account has a password and gets no code. Only the address of the selected method counts. */
export const signsInByPassword = (method: LoginMethod, { email }: LoginForm): boolean =>
  method === 'email' && isPasswordLoginEmail(email);
