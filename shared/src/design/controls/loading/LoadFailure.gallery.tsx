import type { GalleryEntry } from '../../gallery-entry';
import { LoadFailure } from './LoadFailure';

export default {
  title: '加载失败',
  states: { 列表上方: <LoadFailure text="对话列表加载失败" onRetry={() => {}} /> },
} satisfies GalleryEntry;
