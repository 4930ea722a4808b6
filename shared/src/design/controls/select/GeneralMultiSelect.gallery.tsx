/*
 * Gallery examples of the multiple select, from empty to overlong, disabled and read-only. A
 * wrapper keeps the selection in state, so that changes show up.
 */
import { useState } from 'react';
import type { GalleryEntry } from '@/design/gallery-entry';
import { GeneralMultiSelect, type GeneralMultiSelectProps } from './GeneralMultiSelect';

/**
 * The defaults in the destructuring only satisfy the type; each pair has both strings.
 */
const COUNTRIES = [
  ['DE', '德国'],
  ['FR', '法国'],
  ['IT', '意大利'],
  ['ES', '西班牙'],
  ['NL', '荷兰'],
  ['PL', '波兰'],
  ['US', '美国'],
  ['CA', '加拿大'],
  ['MX', '墨西哥'],
  ['BR', '巴西'],
].map(([value = '', label = '']) => ({ value, label }));

/**
 * Labels run from 8201 to 8600, so value `120` is the option with 8321.
 */
const CODES = Array.from({ length: 400 }, (_, index) => ({
  value: String(index),
  label: `海关编码 ${8201 + index}`,
}));

/**
 * The passed `value` is only the initial selection. The state and its setter come after the
 * spread, so they win over passed props.
 */
function Live({ value: first, ...rest }: Partial<GeneralMultiSelectProps>) {
  const [value, setValue] = useState(first ?? []);
  return <GeneralMultiSelect options={COUNTRIES} {...rest} value={value} onChange={setValue} />;
}

const gallery: GalleryEntry = {
  title: '多选',
  states: {
    未选: () => <Live placeholder="选择目标国家" />,
    已选: () => <Live value={['DE', 'US', 'IT']} />,
    换行: () => <Live value={['DE', 'FR', 'IT', 'ES', 'NL', 'PL', 'US', 'CA']} />,
    // The second value has no option and therefore appears under its own text.
    可自填: () => <Live value={['DE', '阿联酋']} allowCustom customInputPlaceholder="输入其他国家" />,
    过长的文字: () => <Live value={['DE', '在德国和奥地利都有仓库并且自己进口的中型五金批发商']} />,
    四百个选项: () => <Live options={CODES} value={['120']} />,
    没有选项: () => <Live options={[]} />,
    出错: () => <Live hasError />,
    停用: () => <Live value={['DE', 'US']} disabled />,
    只读: () => <Live value={['DE', 'US']} readOnly />,
    只读且为空: () => <Live readOnly />,
  },
};
export default gallery;
