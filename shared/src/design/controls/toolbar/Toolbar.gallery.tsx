import type { GalleryEntry } from '../../gallery-entry';
import { GeneralPressable } from '../pressable';
import { Toolbar } from './Toolbar';

export default {
  title: '工具栏',
  states: {
    一次停留: (
      <Toolbar label="消息操作">
        {['复制', '收藏', '分享'].map((name) => (
          <GeneralPressable key={name} onPress={() => {}} style={{ display: 'inline-block', padding: 8 }}>
            {name}
          </GeneralPressable>
        ))}
      </Toolbar>
    ),
  },
} satisfies GalleryEntry;
