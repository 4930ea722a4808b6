import { readFileSync } from 'node:fs';
import { app } from 'electron';
import { builtFile } from './built-file';

/**
 * Settings of the deployment by name. The client reads them from its page; the host uses some of them too.
 */
export type Deployment = Readonly<Record<string, string>>;

/** Packages contain their settings; an unpackaged run gets them from the tool that starts it. */
export function readDeployment(): Deployment {
  try {
    const text = app.isPackaged
      ? readFileSync(builtFile('host/deployment.json'), 'utf8')
      : process.env['LANCE_DEPLOYMENT'];
    return JSON.parse(text ?? '{}') as Deployment;
  } catch (error) {
    console.error('[host] The deployment settings cannot be read:', error);
    return {};
  }
}
