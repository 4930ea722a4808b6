import { app } from 'electron';
import { CLIENT_ENTRY } from './client-scheme';
import { parseAddress } from './parse-address';

/** Address of the development server, when the client is loaded from there. */
export const developmentServer = (): string | undefined =>
  app.isPackaged ? undefined : process.env['LANCE_DEV_SERVER'];

/** Includes a route in the fragment; without one the client would write its routes into the path. */
export const clientAddress = (): string => `${developmentServer() ?? CLIENT_ENTRY}#/chat`;

const ENTRY_PATHS = ['', '/', '/index.html'];

/** Whether an address is the client's entry page, with any route. */
export function isClientEntry(address: string): boolean {
  const found = parseAddress(address);
  const own = new URL(clientAddress());
  return found?.protocol === own.protocol && found.host === own.host && ENTRY_PATHS.includes(found.pathname);
}
