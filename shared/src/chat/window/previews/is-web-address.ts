/** Returns true for absolute http(s) addresses, the only ones that may be shown inside the client. */
export const isWebAddress = (address: string): boolean =>
  /^https?:\/\//i.test(address) && URL.canParse(address);
