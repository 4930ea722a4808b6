/** A number of this country as people paste it ("+86 138-0013-8000"), without its country code and its spelling. */
export const cleanPhoneText = (text: string): string =>
  // Input methods write digits of their own, chat programs the country without its sign.
  text
    .normalize('NFKC')
    .replace(/[\s()-]/g, '')
    .replace(/^(?:(?:\+|00)86|86(?=1\d{10}$))/, '');
