/*
 * Gallery states for GeneralDateField, each with live state so that picking and clearing work.
 */
import { useState } from 'react';
import type { GalleryEntry } from '@/design/gallery-entry';
import { GeneralDateField } from './GeneralDateField';

/**
 * A missing or empty placeholder is not passed on, so the field shows its own default.
 */
function Live({ first = '', placeholder }: { first?: string; placeholder?: string }) {
  const [value, setValue] = useState(first);
  return <GeneralDateField value={value} onChange={setValue} {...(placeholder ? { placeholder } : null)} />;
}
/**
 * Each date limits the other field. A cleared date is passed as undefined, which lifts that limit.
 */
function Bounds() {
  const [from, setFrom] = useState('2026-03-02');
  const [to, setTo] = useState('2026-03-27');
  return (
    <div style={{ display: 'flex', gap: 8 }}>
      <GeneralDateField value={from} max={to || undefined} onChange={setFrom} />
      <GeneralDateField value={to} min={from || undefined} onChange={setTo} />
    </div>
  );
}

const gallery: GalleryEntry = {
  title: '日期',
  states: {
    不限: () => <Live />,
    自定提示: () => <Live placeholder="最近联系日期" />,
    已选: () => <Live first="2026-03-09" />,
    起止互相约束: () => <Bounds />,
  },
};
export default gallery;
