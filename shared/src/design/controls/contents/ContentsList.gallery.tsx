/*
 * Shows ContentsList in a narrow navigation box, with a press moving the active entry.
 */
import { useState } from 'react';
import type { GalleryEntry } from '../../gallery-entry';
import { ContentsList } from './ContentsList';

/**
 * Two headings share the same text, so only the index can tell them apart; one long heading tests
 * the narrow width.
 */
const HEADINGS = [
  { level: 1, text: '德国太阳能灯具市场' },
  { level: 2, text: '进口量与主要来源国' },
  { level: 3, text: '适用场景' },
  { level: 2, text: '批发商、建材连锁与户外用品电商各自看重什么：认证、交期与售后' },
  { level: 3, text: '适用场景' },
];
function Contents() {
  const [active, setActive] = useState(2);
  return (
    <nav aria-label="本页目录" style={{ width: 208 }}>
      <ContentsList headings={HEADINGS} active={active} onPress={setActive} />
    </nav>
  );
}

export default { title: '本页目录', states: { 两章同名: <Contents /> } } satisfies GalleryEntry;
