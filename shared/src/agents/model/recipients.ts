/** Parses a stored text, which joins addresses by ",". */
export const parseRecipients = (text: string | null | undefined): string[] => [
  ...new Set(
    (text ?? '')
      .split(',')
      .map((address) => address.trim())
      .filter(Boolean),
  ),
];
export const joinRecipients = (addresses: readonly string[]): string => addresses.join(',');

/** Parses typed or pasted recipients such as "Vera Li <vera@x.cn>; jo@x.cn". */
export const parsePastedRecipients = (text: string): string[] =>
  parseRecipients(
    text.replaceAll(/(?:"[^"]*"|[^",;<>])*<([^<>]+@[^<>]+)>/g, ',$1').replaceAll(/[\s;]+/g, ','),
  );
