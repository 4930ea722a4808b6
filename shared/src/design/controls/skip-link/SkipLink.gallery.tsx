import type { GalleryEntry } from '../../gallery-entry';
import { SkipLink } from './SkipLink';

export default {
  title: '跳转链接',
  states: { 得到焦点时显示: <SkipLink text="跳到输入框" onSkip={() => {}} /> },
} satisfies GalleryEntry;
