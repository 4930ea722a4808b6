import type { ReactNode } from 'react';
import type { GalleryEntry } from '@/design/gallery-entry';
import { GeneralPressable } from '../pressable';
import { Tooltip } from './Tooltip';

const button = (text: ReactNode, disabled = false) => (
  <GeneralPressable
    disabled={disabled}
    onPress={() => {}}
    style={{
      width: 'fit-content',
      padding: '7px 12px',
      border: '1px solid var(--c-border-1)',
      borderRadius: 8,
    }}
  >
    {text}
  </GeneralPressable>
);

const gallery: GalleryEntry = {
  title: '提示',
  states: {
    上方: <Tooltip content="展开侧边栏">{button('停留或用键盘移到这里')}</Tooltip>,
    右侧: (
      <Tooltip content="会员中心" placement="right">
        {button('右侧')}
      </Tooltip>
    ),
    停用的控件: <Tooltip content="请先选择公司后再导出">{button('导出', true)}</Tooltip>,
    长文字: (
      <Tooltip content="该网址使用国内网络可能无法访问。可以先复制地址，换用海外网络后再打开查看。">
        {button('官网')}
      </Tooltip>
    ),
  },
};
export default gallery;
