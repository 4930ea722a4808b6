import { encodeText } from '@/platform/encode-text';
import { showGlobalToast } from '@/design/theme';
import { navigation } from '@/routing/navigation';
import { NAVIGATION_ROUTES } from '@/routing/paths';
import { saveFileFocus } from '@/routing/file-focus';
import { textOrEmpty } from '@/platform/read-value';
import type { MessageFile } from './references';

/** Opens the library page that contains a referenced file. */
export function openReferencedFile({ source, file_id, kb_path, origin_file_name, key }: MessageFile): void {
  const name = (textOrEmpty(origin_file_name) || textOrEmpty(key)).trim();
  const files = NAVIGATION_ROUTES.KNOWLEDGE_BASE_FILES;
  if (typeof file_id === 'number' && source === 'report') {
    navigation.navigate(`${NAVIGATION_ROUTES.KNOWLEDGE_BASE_REPORT}/${file_id}`);
  } else if (typeof file_id === 'number') {
    saveFileFocus({ fileId: file_id, name });
    navigation.navigate(`${files}?file=${file_id}&name=${encodeText(name)}`);
  } else if (kb_path) {
    saveFileFocus({ kbPath: kb_path, name });
    navigation.navigate(`${files}?kbPath=${encodeText(kb_path)}&name=${encodeText(name)}`);
  } else {
    showGlobalToast('该引用文件缺少定位信息，暂时无法打开', 'error');
  }
}
