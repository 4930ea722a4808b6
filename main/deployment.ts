import { readFileSync } from 'node:fs';
import { app } from 'electron';
import { builtFile } from './files';

/** The settings of this deployment by name: the client reads them from its page, the host uses a few itself. */
export type Deployment = Readonly<Record<string, string>>;

/** An unpackaged run is told them by the tool that starts it; a package carries the ones it was made with. */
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
