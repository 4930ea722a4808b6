import { join } from 'node:path';
import { app } from 'electron';

/** A file that the build wrote, in the checkout as in a package. */
export const builtFile = (path: string): string => join(app.getAppPath(), 'dist', path);
