import { fileResponse, HttpError, remove, routes, type Call } from '../core';
import { coverPicture, qrPicture } from './pictures';
import { objects, PUBLIC_BUCKETS, putObject, readObject } from './seed';

const keyOf = ({ params }: Call) => `${params['bucket']}/${params['path']}`;

function read(call: Call): Response {
  const object = readObject(call.world, keyOf(call));
  if (!object) throw new HttpError(404, '文件不存在', 'not_found');
  const response = fileResponse(object.content, object.type);
  // The web site has the same origin here, so scripts in an uploaded picture or page could read the session.
  response.headers.set('content-security-policy', `script-src 'none'`);
  return response;
}

function write(call: Call) {
  const { headers } = call.request;
  const Key = keyOf(call);
  if (readObject(call.world, Key) && !call.flag('upsert') && headers.get('x-upsert') !== 'true')
    throw new HttpError(409, '文件已存在', 'Duplicate');
  putObject(call.world, Key, call.raw, headers.get('content-type') ?? 'application/octet-stream');
  return { Id: crypto.randomUUID(), Key };
}

export default routes((on) => {
  on.root.open.get('/storage/v1/object/public/:bucket/:path*', (call) => {
    if (!PUBLIC_BUCKETS.includes(call.params['bucket'] ?? ''))
      throw new HttpError(404, '文件不存在', 'not_found');
    return read(call);
  });
  on.root.get('/storage/v1/object/authenticated/:bucket/:path*', read);
  on.root.get('/storage/v1/object/:bucket/:path*', read);
  on.root.post('/storage/v1/object/:bucket/:path*', write);
  on.root.put('/storage/v1/object/:bucket/:path*', write);
  on.root.delete('/storage/v1/object/:bucket/:path*', (call) => {
    const key = keyOf(call);
    if (!remove(call.world.get(objects), (object) => object.key === key))
      throw new HttpError(404, '文件不存在');
    return { message: 'Successfully deleted' };
  });

  // Pictures for the records of other domains: `${call.base}/picture/标题?hue=190`.
  on.root.open.get('/picture/:caption', (call) =>
    fileResponse(
      new TextEncoder().encode(coverPicture(call.params['caption'] ?? '', call.number('hue', 176))),
      'image/svg+xml',
    ),
  );
  on.root.open.get('/install/image/:name', (call) =>
    fileResponse(qrPicture(call.params['name'] ?? ''), 'image/png'),
  );
  on.root.open.get('/install/:name', (call) =>
    fileResponse(
      new TextEncoder().encode('The local service has no installers.\n'),
      'application/octet-stream',
      call.params['name'],
    ),
  );
});
