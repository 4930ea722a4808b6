export const OTP_LENGTH = 6;

/** Six digits that are not part of a longer number, optionally split in two halves. */
const WHOLE = /(?<!\d)(?:\d{6}|\d{3}[ -]\d{3})(?!\d)/;

/** Extracts the code from typed or pasted text, such as a whole text message; may return fewer than six digits. */
export const readOneTimeCode = (text: string): string => {
  const plain = text.normalize('NFKC');
  return (WHOLE.exec(plain)?.[0] ?? plain).replace(/\D/g, '').slice(0, OTP_LENGTH);
};
