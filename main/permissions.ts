import { app, type Session, type WebContents } from 'electron';
import { openExternallyAfterInput } from './external-address';
import { isClientPage } from './window';

/**
 * The permissions that the client needs: writing to the clipboard and reaching its service. The service can
 * count as local network, both in development and behind some users' proxies.
 */
const ALLOWED = new Set([
  'clipboard-sanitized-write',
  'local-network-access',
  'local-network',
  'loopback-network',
]);

const isAllowed = (contents: WebContents | null, permission: string): boolean =>
  contents !== null && ALLOWED.has(permission) && isClientPage(contents, contents.mainFrame);

function guard(session: Session): void {
  session.setPermissionCheckHandler((contents, permission) => isAllowed(contents, permission));
  session.setPermissionRequestHandler((contents, permission, answer, details) => {
    answer(isAllowed(contents, permission));
    // Mail links of other pages; Electron itself would open any protocol that has a program.
    if (permission === 'openExternal' && 'externalURL' in details && details.externalURL)
      openExternallyAfterInput(contents, details.externalURL);
  });
}

/**
 * Denies all permissions except those that the client needs, in every partition. Must run before the first
 * session is created.
 */
export function guardPermissions(): void {
  app.on('session-created', guard);
  // Without this, Electron sends the first certificate to any server that requests one, and it identifies the
  // user and the company.
  app.on('select-client-certificate', (event, _contents, _address, _certificates, choose) => {
    event.preventDefault();
    choose();
  });
}
