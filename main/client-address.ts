import { app } from 'electron';
import { CLIENT_ENTRY } from './client-scheme';
import { parseAddress } from './parse-address';

/** Address of the development server, when the client is loaded from there. */
export const developmentServer = (): string | undefined =>
  app.isPackaged ? undefined : process.env['LANCE_DEV_SERVER'];

/** Includes a route in the fragment; otherwise the client would write its routes into the path. */
export const clientAddress = (): string => `${developmentServer() ?? CLIENT_ENTRY}#/chat`;

const ENTRY_PATHS = ['', '/', '/index.html'];

/** Whether an address is the client's entry page, with any route. */
export function isClientEntry(address: string): boolean {
  const url = parseAddress(address);
  const own = new URL(clientAddress());
  return url?.protocol === own.protocol && url.host === own.host && ENTRY_PATHS.includes(url.pathname);
}
