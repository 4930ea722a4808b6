import { newestBy, resource } from '../core/resource';
import { routes } from '../core/router';
import { files } from './seed';

export default routes((on) => {
  resource(on, '/files', {
    records: files,
    order: newestBy('created_at'),
    missing: '文件不存在',
    visible: (file, call) =>
      file.user_id === call.me && (!call.flag('favorite_only') || file.favorite_item_id !== null),
  });
});
