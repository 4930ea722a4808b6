import { useState } from 'react';
import type { GalleryEntry } from '@/design/gallery-entry';
import { GeneralTimeField, type GeneralTimeFieldProps } from './GeneralTimeField';

function Live({ value: first = '', ...rest }: Partial<GeneralTimeFieldProps>) {
  const [value, setValue] = useState(first);
  return <GeneralTimeField {...rest} value={value} onChange={setValue} />;
}

const gallery: GalleryEntry = {
  title: '时间',
  states: {
    未选: () => <Live />,
    已选: () => <Live value="09:30" label="开始时间" />,
    自定显示: () => <Live value="18:00" formatDisplay={(value) => `每天 ${value}`} />,
    占满宽度: () => <Live value="21:45" fullWidth />,
    出错: () => <Live hasError label="结束时间" />,
    停用: () => <Live value="09:30" disabled />,
    只读: () => <Live value="09:30" readOnly />,
  },
};
export default gallery;
