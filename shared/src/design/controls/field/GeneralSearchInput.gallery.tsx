import { useState } from 'react';
import type { GalleryEntry } from '../../gallery-entry';
import { GeneralSearchInput, type GeneralSearchInputProps } from './GeneralSearchInput';

const show = (text: string, props: Partial<GeneralSearchInputProps> = {}) =>
  function Shown() {
    const [value, setValue] = useState(text);
    return (
      <GeneralSearchInput value={value} onChangeText={setValue} placeholder="搜索公司或联系人" {...props} />
    );
  };

export default {
  title: '搜索框',
  states: {
    空: show(''),
    有内容: show('户外家具'),
    放大镜可按: show('户外家具', { onSearchPress: () => undefined }),
    搜索中: show('户外家具', { loading: true }),
    不可编辑: show('户外家具', { editable: false }),
  },
} satisfies GalleryEntry;
