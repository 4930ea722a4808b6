import { validateEmail } from '@/design/values/email-address';
import { cleanPhoneText } from '@/design/values/phone-text';
import type { AccountAddress } from '@/core/auth';
import { isPasswordLoginEmail } from '../must-bind-phone';
import { COUNTRY_CODE, type LoginForm, type LoginMethod } from './login-state';

export const validatePhone = (text: string): boolean => /^1[3-9]\d{9}$/.test(text);

/** A number or an address as people paste it, without what belongs to its spelling only. */
export const cleanAccountText = (method: LoginMethod, text: string): string =>
  method === 'email' ? text.replace(/\s/g, '') : cleanPhoneText(text);

export const accountAddress = (method: LoginMethod, { email, phone }: LoginForm): AccountAddress =>
  method === 'email' ? { type: method, email } : { type: method, phone: COUNTRY_CODE + phone };

/** Why the typed address cannot be used, or nothing. */
export function addressError(method: LoginMethod, { email, phone }: LoginForm): string | undefined {
  if (method === 'email') return validateEmail(email) ? undefined : '请输入有效的邮箱地址';
  return validatePhone(phone) ? undefined : '请输入有效的手机号码';
}

/** Some accounts have a password and get no code. Only the address in use counts. */
export const signsInByPassword = (method: LoginMethod, { email }: LoginForm): boolean =>
  method === 'email' && isPasswordLoginEmail(email);
