export const OTP_LENGTH = 6;

/** Six digits that stand by themselves, also in two halves. */
const WHOLE = /(?<!\d)(?:\d{6}|\d{3}[ -]\d{3})(?!\d)/;

/** The code in what was typed or pasted, be it the whole message that brought it; as much of it as there is. */
export const readOneTimeCode = (text: string): string => {
  const plain = text.normalize('NFKC');
  return (WHOLE.exec(plain)?.[0] ?? plain).replace(/\D/g, '').slice(0, OTP_LENGTH);
};
