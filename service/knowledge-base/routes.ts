import { accountOf, ACCOUNTS } from '../account/seed';
import { bytes } from '../core/answers';
import type { Call } from '../core/call';
import { routes } from '../core/router';
import { bytesOf, changedAt, fileAt, ownerOf, textOf } from './files';
import { knowledgeBases, kbTasks } from './seed';
import { nameOf, titleOf } from './write';

function favour({ world, me }: Call, paths: string[], on: boolean) {
  for (const file of paths.map((path) => fileAt(world, me, path))) file.is_favorite = on;
  return { success: true };
}

export default routes((on) => {
  on.get('/kb/build-gift', (call) => ({
    data: {
      enabled: true,
      granted: false,
      is_enterprise: accountOf(call.world, call.me).org_status === 'active',
      has_kb: call.me in call.world.get(knowledgeBases),
    },
  }));
  // For developers: what is filled in from a knowledge base needs one.
  on.root.open.post('/standin/knowledge-base', ({ world }) => {
    world.get(knowledgeBases)[ACCOUNTS.complete.user_id] = {};
    return {};
  });
  on.get('/kb/overview', ({ world, me }) => {
    const exists = me in world.get(knowledgeBases);
    const builds = world.get(kbTasks).filter((task) => task.user_id === me && !task.revisionOnly);
    return {
      data: {
        onboarding: exists ? 'ready' : 'none',
        binding: null,
        kb: null,
        latestTask: (exists && builds.at(-1)) || null,
        nav: [],
        stats: {},
        deliverables: [],
      },
    };
  });
  on.get('/kb/read', (call) => {
    const file = fileAt(call.world, ownerOf(call), call.query.get('path'));
    const title = titleOf(file.path);
    // Pictures open as a page of their own.
    const markdown = file.kind === 'image' ? `![${title}](${file.path})` : textOf(file);
    return {
      data: { title, content: markdown, markdown, metadata: { updatedAt: changedAt(file) }, assetUrls: {} },
    };
  });
  on.get('/kb/asset', (call) => {
    const file = fileAt(call.world, ownerOf(call), call.query.get('path'));
    return bytes(bytesOf(file), file.mime, nameOf(file.path));
  });
  on.post('/favorite/kb', (call) => favour(call, call.list('paths'), true));
  on.delete('/favorite/kb', (call) => favour(call, [call.query.get('path') ?? ''], false));
});
