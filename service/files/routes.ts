import { newestBy, resource } from '../core/resource';
import { routes } from '../core/router';
import { part } from '../core/world';

export interface FileRecord {
  id: number;
  user_id: string;
  key: string;
  chat_id: number;
  chat_name: string;
  favorite_item_id: number | null;
  meta: { file_name: string };
  created_at: string;
}
export const files = part('files', (): FileRecord[] => []);

export default routes((on) => {
  resource(on, '/files', {
    records: files,
    order: newestBy('created_at'),
    missing: '文件不存在',
    visible: (file, call) =>
      file.user_id === call.me && (!call.flag('favorite_only') || file.favorite_item_id !== null),
  });
});
