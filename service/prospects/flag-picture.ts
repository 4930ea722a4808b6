import { existsSync, readFileSync } from 'node:fs';
import { createRequire } from 'node:module';
import { dirname, join } from 'node:path';
import { fileResponse, HttpError } from '../core';

const FLAGS = join(dirname(createRequire(import.meta.url).resolve('flag-icons/package.json')), 'flags/4x3');

/** A country's flag, for names such as "de.png". */
export function flagPicture(name = ''): Response {
  const code = /^([a-z]{2})\.png$/.exec(name)?.[1];
  const file = join(FLAGS, `${code}.svg`);
  if (!code || !existsSync(file)) throw new HttpError(404, '没有这面旗帜');
  const picture = fileResponse(readFileSync(file), 'image/svg+xml');
  picture.headers.set('cache-control', 'max-age=86400');
  return picture;
}
