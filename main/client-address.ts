import { app } from 'electron';
import { CLIENT_ENTRY } from './client-scheme';
import { parseAddress } from './parse-address';

/** Where the client is developed, its page comes from the development server instead. */
export const developmentServer = (): string | undefined =>
  app.isPackaged ? undefined : process.env['LANCE_DEV_SERVER'];

/** Carries a route from the start, or the client would write its routes into the path. */
export const clientAddress = (): string => `${developmentServer() ?? CLIENT_ENTRY}#/chat`;

const ENTRY_PATHS = ['', '/', '/index.html'];

/** Whether an address is the client's own entry page, on whatever route. */
export function isClientEntry(address: string): boolean {
  const found = parseAddress(address);
  const own = new URL(clientAddress());
  return found?.protocol === own.protocol && found.host === own.host && ENTRY_PATHS.includes(found.pathname);
}
