/** Normalizes a pasted Chinese phone number ("+86 138-0013-8000"): removes country code and separators. */
export const cleanPhoneText = (text: string): string =>
  // Input methods produce full-width digits, and chat programs write the country code without "+".
  text
    .normalize('NFKC')
    .replace(/[\s()-]/g, '')
    .replace(/^(?:(?:\+|00)86|86(?=1\d{10}$))/, '');
