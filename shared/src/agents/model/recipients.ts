/** Parses a stored text, which joins addresses by ",". */
export const parseEmailRecipients = (text: string | null | undefined): string[] => [
  ...new Set(
    (text ?? '')
      .split(',')
      .map((address) => address.trim())
      .filter(Boolean),
  ),
];
export const serializeRecipients = (addresses: readonly string[]): string => addresses.join(',');

/** Parses typed or pasted recipients such as "Vera Li <vera@x.cn>; jo@x.cn". */
export const parsePastedRecipients = (text: string): string[] =>
  parseEmailRecipients(
    text.replaceAll(/(?:"[^"]*"|[^",;<>])*<([^<>]+@[^<>]+)>/g, ',$1').replaceAll(/[\s;、]+/g, ','),
  );
