import { join } from 'node:path';
import { app } from 'electron';

/** Path of a file created by the build, both in the checkout and in a package. */
export const builtFile = (path: string): string => join(app.getAppPath(), 'dist', path);
