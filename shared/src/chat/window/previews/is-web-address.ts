/** Whether a page may be shown inside the client: only absolute addresses of the web. */
export const isWebAddress = (address: string): boolean =>
  /^https?:\/\//i.test(address) && URL.canParse(address);
