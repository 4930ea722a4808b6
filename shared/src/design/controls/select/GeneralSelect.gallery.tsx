/*
 * Gallery examples of the single select. Some keep their value in state and can be changed; the
 * others are fixed elements that show one particular look.
 */
import { useState } from 'react';
import type { GalleryEntry } from '@/design/gallery-entry';
import { GeneralSelect } from './GeneralSelect';

const CYCLES = [
  { value: 'day', label: '每天' },
  { value: 'week', label: '每周一' },
  { value: 'month', label: '每月第一个工作日' },
  { value: 'long', label: '收到展会名录、海关更新或客户回复之后的第二个工作日上午' },
];
/**
 * The label is also the value, which is why the long list can start with a country name.
 */
const COUNTRIES =
  '德国 法国 意大利 西班牙 荷兰 波兰 瑞典 美国 加拿大 墨西哥 巴西 智利 日本 韩国 越南 泰国 印度 澳大利亚'
    .split(' ')
    .map((label) => ({ value: label, label }));

/**
 * The default of `first` matches none of the cycles, so the placeholder is shown.
 */
function Live({ first = '', options = CYCLES }: { first?: string; options?: typeof CYCLES }) {
  const [value, setValue] = useState(first);
  return <GeneralSelect value={value} options={options} onChange={setValue} />;
}
/**
 * Ignores changes, so these examples keep the value they were given.
 */
const fixed = { options: CYCLES, onChange: () => {} };

const gallery: GalleryEntry = {
  title: '单选',
  states: {
    未选: () => <Live />,
    已选: () => <Live first="week" />,
    长列表: () => <Live first="泰国" options={COUNTRIES} />,
    没有选项: () => <Live options={[]} />,
    过长的文字: <GeneralSelect {...fixed} value="long" />,
    '筛选，有值': <GeneralSelect {...fixed} value="day" caption="周期" isSet />,
    出错: <GeneralSelect {...fixed} value="" hasError />,
    停用: <GeneralSelect {...fixed} value="day" disabled />,
    只读: <GeneralSelect {...fixed} value="day" readOnly />,
    只读且为空: <GeneralSelect {...fixed} value="" readOnly />,
  },
};
export default gallery;
