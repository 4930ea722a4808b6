import type { GalleryEntry } from '../../gallery-entry';
import { GeneralPressable } from '../pressable';
import { ControlGroup } from './ControlGroup';

export default {
  title: '控件组',
  states: {
    一次停留: (
      <ControlGroup label="消息操作">
        {['复制', '收藏', '分享'].map((name) => (
          <GeneralPressable key={name} onPress={() => {}} style={{ display: 'inline-block', padding: 8 }}>
            {name}
          </GeneralPressable>
        ))}
      </ControlGroup>
    ),
  },
} satisfies GalleryEntry;
