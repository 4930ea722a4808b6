const UNBOUND = '未绑定';

/** Shows the first three and last two characters; shorter texts are not masked. */
const masked = (text: string): string =>
  text.length <= 5 ? text : text.slice(0, 3) + '*'.repeat(text.length - 5) + text.slice(-2);

export function maskEmail(email: string | null | undefined): string {
  if (!email) return UNBOUND;
  const atIndex = email.indexOf('@');
  return atIndex < 0 ? email : masked(email.slice(0, atIndex)) + email.slice(atIndex);
}

export const maskPhone = (phone: string | null | undefined): string =>
  phone ? masked(phone.replace(/^\+?86/, '').trim()) : UNBOUND;
