import { app, type Session, type WebContents } from 'electron';
import { openOutsideAfterPress } from './outside-address';
import { isClientPage } from './window';

/**
 * What the client asks its browser for: to copy, and to reach its service. A service counts as part of the local
 * network not only on a developer's machine but also behind many of the proxies that users have.
 */
const USED = new Set([
  'clipboard-sanitized-write',
  'local-network-access',
  'local-network',
  'loopback-network',
]);

const mayUse = (contents: WebContents | null, permission: string): boolean =>
  contents !== null && USED.has(permission) && isClientPage(contents, contents.mainFrame);

function guard(session: Session): void {
  session.setPermissionCheckHandler((contents, permission) => mayUse(contents, permission));
  session.setPermissionRequestHandler((contents, permission, answer, details) => {
    answer(mayUse(contents, permission));
    // A mail link of a page that is not the client: Electron itself would also open what has any other program.
    if (permission === 'openExternal' && 'externalURL' in details && details.externalURL)
      openOutsideAfterPress(contents, details.externalURL);
  });
}

/** Refuses every page, in whatever partition, all but what the client uses. Must run before the first session. */
export function guardPermissions(): void {
  app.on('session-created', guard);
  // Electron hands the first one to whoever asks, be it the server of a picture: it names the user and their company.
  app.on('select-client-certificate', (event, _contents, _address, _certificates, choose) => {
    event.preventDefault();
    choose();
  });
}
