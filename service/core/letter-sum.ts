/** A fixed number for a text, from which invented data are chosen, so that the same name always gets the same data. */
export const letterSum = (text: string): number =>
  Array.from(text).reduce((total, sign) => total + (sign.codePointAt(0) ?? 0), 0);
