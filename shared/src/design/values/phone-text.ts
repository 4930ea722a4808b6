/** A number of this country as people paste it ("+86 138-0013-8000"), without its country code and its spelling. */
export const cleanPhoneText = (text: string): string =>
  text.replace(/[\s()-]/g, '').replace(/^(?:\+|00)86/, '');
