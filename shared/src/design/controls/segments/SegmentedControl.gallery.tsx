/*
 * Gallery examples of the segmented control, each a small component that holds its own selected
 * value, so that the segments can be switched.
 */
import { useState } from 'react';
import type { GalleryEntry } from '../../gallery-entry';
import { SegmentedControl, type Segment } from './SegmentedControl';

/**
 * Returns a component, not an element, because the state hook needs one to live in.
 */
const show = (segments: Segment<string>[], look: { size?: 'small'; fills?: boolean } = {}) =>
  function Shown() {
    const [value, setValue] = useState(segments[0]?.value ?? '');
    return <SegmentedControl label="显示" segments={segments} value={value} onChange={setValue} {...look} />;
  };
/**
 * Uses each label as the value too, so the labels within one example must differ.
 */
const of = (...labels: string[]) => labels.map((label) => ({ value: label, label }));

export default {
  title: '分段选择',
  wide: 'half',
  states: {
    普通: show(of('全部', '入账', '消耗')),
    小: show(of('原文', '译文'), { size: 'small' }),
    带数量: show([
      { value: 'unchecked', label: '未背调', count: 128 },
      { value: 'active', label: '正在背调', count: 3 },
      { value: 'checked', label: '已有报告', count: 46 },
      { value: 'all', label: '全部', count: 177 },
    ]),
    占满整行: show(of('个人版', '团队版'), { fills: true }),
    有不可选的: show([...of('手机验证'), { value: 'mail', label: '邮箱验证', disabled: true }]),
  },
} satisfies GalleryEntry;
