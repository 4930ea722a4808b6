import { shell } from 'electron';

/** Addresses that the system's browser or mail program may be handed. */
export const isOutsideAddress = (address: string): boolean => /^(https?|mailto):/i.test(address);

/** Hands an address to the system, or refuses it silently. */
export function openOutside(address: string): void {
  if (!isOutsideAddress(address)) return;
  shell.openExternal(address).catch((error: unknown) => {
    console.error('[host] The system did not open an address:', error);
  });
}
