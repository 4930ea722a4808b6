/** Hands an address to the system. */
const open = (url: string): void => {
  window.open(url, '_blank', 'noopener,noreferrer');
};
export const useOpenExternalUrl = () => open;
