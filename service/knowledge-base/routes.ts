import { accountOf } from '../account/seed';
import { fileResponse, findOr404, HttpError, routes, type Call } from '../core';
import { audiencesOf } from './audiences';
import { baseOf, requireBase } from './knowledge-base';
import { bytesOf, changedAt, fileAt, filesOf, headingOf, ownerOf, fileText } from './files';
import { toKbOverview, sourceRowsOf } from './overview';
import type { KbFile } from './records';
import { search } from './search';
import { kbFiles } from './seed';
import { fileNameOf, titleOf } from './write-changes';

function setFavorite({ world, me }: Call, paths: string[], on: boolean) {
  for (const file of paths.map((path) => fileAt(world, me, path))) file.is_favorite = on;
  return { success: true };
}

/** Public addresses of the pictures in a text. Some do not work, and some pictures have none. */
function pictureAddresses(text: string, files: KbFile[], base: string): Record<string, string> {
  const pictures = files.filter(({ path, publicAddress }) => publicAddress && text.includes(path));
  return Object.fromEntries(
    pictures.map(({ id, path, publicAddress }) => [
      path.slice(1),
      `${base}/kb-pictures/${publicAddress === 'works' ? id : 'gone'}`,
    ]),
  );
}

function toPageBody(call: Call, file: KbFile) {
  // A picture is shown as a page of its own.
  const markdown = file.kind === 'image' ? `![${titleOf(file.path)}](${file.path})` : fileText(file);
  return {
    title: headingOf(file),
    content: markdown,
    markdown,
    sourceRows: sourceRowsOf(file),
    metadata: { updatedAt: changedAt(file) },
    assetUrls: pictureAddresses(markdown, filesOf(call.world, file.user_id), call.base),
  };
}

export default routes((on) => {
  on.get('/kb/overview', (call) => ({ data: toKbOverview(call.world, ownerOf(call)) }));
  on.get('/kb/build-gift', ({ world, me }) => {
    const base = baseOf(world, me);
    return {
      data: {
        enabled: true,
        granted: base?.gifted ?? false,
        is_enterprise: accountOf(world, me).org_status === 'active',
        has_kb: base?.ready ?? false,
      },
    };
  });
  on.get('/kb/audience-presets', (call) => ({ data: audiencesOf(call.world, ownerOf(call)) }));
  on.patch('/kb/name', (call) => {
    const base = requireBase(call.world, ownerOf(call));
    const displayName = call.text('displayName');
    if (!displayName || displayName.length > 100) throw new HttpError(400, '请输入企业名称');
    base.displayName = displayName;
    return { data: { displayName } };
  });

  on.get('/kb/read', (call) => ({
    data: toPageBody(call, fileAt(call.world, ownerOf(call), call.query.get('path'))),
  }));
  on.get('/kb/search', search);
  on.get('/kb/asset', (call) => {
    const file = fileAt(call.world, ownerOf(call), call.query.get('path'));
    return fileResponse(bytesOf(file), file.mime, fileNameOf(file.path));
  });
  on.root.open.get('/kb-pictures/:id', ({ world, params }) => {
    const pictures = world.get(kbFiles).filter(({ publicAddress }) => publicAddress === 'works');
    const picture = findOr404(pictures, params['id']);
    return fileResponse(bytesOf(picture), picture.mime);
  });
  on.get('/kb/source-origin', (call) => {
    const file = fileAt(call.world, ownerOf(call), call.query.get('path'));
    const [, , , ...inSite] = file.path.split('/');
    return { data: { url: file.domain ? `https://${file.domain}/${inSite.join('/')}` : null } };
  });
  on.post('/favorite/kb', (call) => setFavorite(call, call.list('paths'), true));
  on.delete('/favorite/kb', (call) => setFavorite(call, [call.query.get('path') ?? ''], false));
});
