import { useState } from 'react';
import type { GalleryEntry } from '../../gallery-entry';
import { OtpInput } from './OtpInput';

const show = (code: string, disabled = false) =>
  function Shown() {
    const [value, setValue] = useState(code);
    return (
      <OtpInput
        value={value}
        disabled={disabled}
        onChangeText={(text) => setValue(text.replaceAll(/\D/g, '').slice(0, 6))}
      />
    );
  };

export default {
  title: '验证码格',
  states: { 空: show(''), 完整: show('246810'), 不可用: show('24', true), 输入中: show('246') },
} satisfies GalleryEntry;
