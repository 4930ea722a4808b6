import { useRef, useState, type ReactNode } from 'react';
import type { ChatId } from '@/conversation/types';
import { useOnLayout } from '@/design/controls/layout-event';
import type { ChatComposerRequest } from '@/conversation/composer-request';
import { DetailPanel } from './detail/DetailPanel';
import type { DetailPanelState } from './detail/use-detail-panel';
import styles from './page.module.css';

interface CustomerPageShellProps {
  label: string;
  panel: DetailPanelState;
  fromChat?: ChatId | null;
  onOpenComposer: (request: ChatComposerRequest) => void;
  children: ReactNode;
}

/** A list of prospects with the detail panel beside it. */
export function CustomerPageShell({
  label,
  panel,
  fromChat = null,
  onOpenComposer,
  children,
}: CustomerPageShellProps) {
  const page = useRef<HTMLElement>(null);
  const [width, setWidth] = useState(0);
  useOnLayout(page, ({ nativeEvent }) => setWidth(nativeEvent.layout.width));
  return (
    <section ref={page} className={styles.page} aria-label={label}>
      <div className={styles.area}>{children}</div>
      <DetailPanel panel={panel} pageWidth={width} fromChat={fromChat} onOpenComposer={onOpenComposer} />
    </section>
  );
}
