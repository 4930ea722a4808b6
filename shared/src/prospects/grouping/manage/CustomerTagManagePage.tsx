import { useState } from 'react';
import { GeneralMobileHeader } from '@/design/controls/phone';
import { SegmentedControl } from '@/design/controls/segments';
import { navigation } from '@/routing/navigation';
import { NAVIGATION_ROUTES } from '@/routing/paths';
import { CustomerSeaGroupManagePanel } from './CustomerSeaGroupManagePanel';
import styles from './manage-page.module.css';
import { TagManagePanel } from './TagManagePanel';

const PARTS = [
  { value: 'tags', label: '标签' },
  { value: 'sea_groups', label: '公海分组' },
] as const;

const close = (): void =>
  navigation.canGoBack() ? navigation.goBack() : navigation.navigate(NAVIGATION_ROUTES.CUSTOMER);

/** Phone page for managing tags and groups. */
export default function CustomerTagManagePage() {
  const [part, setPart] = useState<(typeof PARTS)[number]['value']>('tags');
  return (
    <div className={styles.page}>
      <GeneralMobileHeader title="管理标签/分组" minHeight={56} onBackPress={close} />
      <div className={styles.content}>
        <SegmentedControl label="管理" segments={PARTS} value={part} onChange={setPart} fills />
        {part === 'tags' ? <TagManagePanel isPage /> : <CustomerSeaGroupManagePanel isPage />}
      </div>
    </div>
  );
}
