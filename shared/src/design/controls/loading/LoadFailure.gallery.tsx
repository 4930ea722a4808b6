import type { GalleryEntry } from '../../gallery-entry';
import { EmptyNotice } from './EmptyNotice';
import { LoadFailure } from './LoadFailure';

export default {
  title: '没有内容',
  states: {
    加载失败: <LoadFailure fills text="潜客列表加载失败" onRetry={() => {}} />,
    旧内容上方: <LoadFailure text="未能更新，显示的是上次的内容" onRetry={() => {}} />,
    空列表: <EmptyNotice text="这个列表里还没有潜客" />,
  },
} satisfies GalleryEntry;
