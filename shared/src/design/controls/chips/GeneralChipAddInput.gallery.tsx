/*
 * Gallery states for the chip input. Each one keeps its own list, so chips can be added and
 * removed unless the state is read-only.
 */
import { useState } from 'react';
import type { GalleryEntry } from '../../gallery-entry';
import { GeneralChipAddInput, type GeneralChipAddInputProps } from './GeneralChipAddInput';

/**
 * The props are spread last and can override anything set here. onAdd drops a text that is already
 * in the list, because the input uses the texts as React keys.
 */
const show = (entries: string[], props: Partial<GeneralChipAddInputProps> = {}) =>
  function Shown() {
    const [values, setValues] = useState(entries);
    return (
      <GeneralChipAddInput
        values={values}
        placeholder="输入邮箱"
        ariaLabel="收件人"
        onAdd={(text) => setValues((current) => (current.includes(text) ? current : [...current, text]))}
        onRemove={(text) => setValues((current) => current.filter((value) => value !== text))}
        {...props}
      />
    );
  };
const PEOPLE = ['vera@haichuan.cn', 'john@acme.com', 'einkauf@gartenmoebel-hamburg.example'];

export default {
  title: '标签输入',
  states: {
    空: show([]),
    有标签: show(PEOPLE),
    出错: show(['john@acme'], { hasError: true, hint: '' }),
    只读: show(PEOPLE.slice(0, 2), { readOnly: true }),
    只读为空: show([], { readOnly: true }),
  },
} satisfies GalleryEntry;
