/*
 * Gallery states for Checkbox and Switch. Those made by show hold their own state and can be
 * toggled; the plain elements have an empty onChange and stay as they are.
 */
import { useState } from 'react';
import type { GalleryEntry } from '../../gallery-entry';
import { Checkbox, Switch } from './Checkbox';

/**
 * Called once per state while the module loads, so each Shown keeps its identity and its state
 * across renders.
 */
const show = (Control: typeof Checkbox, label: string, first: boolean | 'mixed' = false) =>
  function Shown() {
    const [checked, setChecked] = useState(first);
    return <Control label={label} checked={checked} onChange={setChecked} />;
  };

export default {
  title: '复选与开关',
  states: {
    未选: show(Checkbox, '只看有联系人的公司'),
    已选: show(Checkbox, '只看有联系人的公司', true),
    选了一部分: show(Checkbox, '全选', 'mixed'),
    不可选: <Checkbox label="已在其他计划中" checked disabled onChange={() => {}} />,
    关: show(Switch, '自动跟进'),
    开: show(Switch, '自动跟进', true),
    大开关: <Switch label="是否查找关键联系人" size="large" checked onChange={() => {}} />,
    开关不可用: <Switch label="自动跟进" checked disabled onChange={() => {}} />,
  },
} satisfies GalleryEntry;
