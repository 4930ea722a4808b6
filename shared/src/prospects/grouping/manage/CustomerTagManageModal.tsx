import { useState } from 'react';
import { GeneralMobileHeader } from '@/design/controls/phone';
import { FormDialog } from '@/design/controls/modal';
import { SegmentedControl } from '@/design/controls/segments';
import { CustomerSeaGroupManagePanel } from './CustomerSeaGroupManagePanel';
import styles from './manage-page.module.css';
import type { CustomerTagManageModalProps } from '../props';
import { TagManagePanel } from './TagManagePanel';

const TITLE = '管理标签/分组';
const PARTS = [
  { value: 'tags', label: '标签' },
  { value: 'sea_groups', label: '公海分组' },
] as const;

/** Creates, edits and deletes tags; as a page also groups. */
export function CustomerTagManageModal({ visible, onClose, isPage }: CustomerTagManageModalProps) {
  if (isPage) return <ManagePage onClose={onClose} />;
  return (
    <FormDialog visible={visible} onClose={onClose} title={TITLE} width={520}>
      <TagManagePanel />
    </FormDialog>
  );
}

function ManagePage({ onClose }: { onClose: () => void }) {
  const [part, setPart] = useState<(typeof PARTS)[number]['value']>('tags');
  return (
    <div className={styles.page}>
      <GeneralMobileHeader title={TITLE} minHeight={56} onBackPress={onClose} />
      <div className={styles.content}>
        <SegmentedControl label="管理" segments={PARTS} value={part} onChange={setPart} fills />
        {part === 'tags' ? <TagManagePanel isPage /> : <CustomerSeaGroupManagePanel isPage />}
      </div>
    </div>
  );
}
