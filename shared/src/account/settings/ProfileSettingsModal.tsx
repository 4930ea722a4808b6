import { useState } from 'react';
import { ControlGroup } from '@/design/controls/group';
import { DialogClose, GeneralModal } from '@/design/controls/modal';
import { useNavigationContext } from '@/navigation/navigation-context';
import type { ProfileSettingsModalProps } from '@/navigation/profile-modal';
import { ImapAccountsSection } from '@/outreach/shared-parts';
import { toggleItem } from '@/platform/toggle-item';
import { SecurityTab } from '../security/SecurityTab';
import { useSecurity } from '../security/use-security';
import { AboutTab } from './AboutTab';
import { NotificationsTab } from './NotificationsTab';
import { ProfileTab } from './ProfileTab';
import styles from './settings.module.css';
import { StorageTab } from './StorageTab';
import { contentOf, entries, TITLES } from './tabs';
import { useProfileForm } from './use-profile-form';

/** The settings dialog. Keeps unsaved input and expanded sections while closed. */
export function ProfileSettingsModal({ open, onOpenChange, initialTab }: ProfileSettingsModalProps) {
  const close = () => onOpenChange(false);
  const [tab, setTab] = useState(initialTab);
  const [requested, setRequested] = useState({ open, initialTab });
  if (requested.open !== open || requested.initialTab !== initialTab) {
    setRequested({ open, initialTab });
    if (open) setTab(initialTab);
  }
  const form = useProfileForm();
  const security = useSecurity();
  const [expanded, setExpanded] = useState<readonly string[]>([]);
  const toggleRelease = (key: string) => setExpanded((current) => toggleItem(current, key));

  const content = contentOf(tab);
  return (
    <GeneralModal
      visible={open}
      onClose={close}
      accessibilityLabel="设置"
      width={800}
      height={607}
      maxWidth="90%"
      maxHeight="90%"
      contentPadding={0}
      blursPage
      showButton={false}
      formContent={
        <div className={styles.frame}>
          <Entries chosen={tab} onChoose={setTab} />
          <section className={styles.page} aria-label={TITLES[content]}>
            <header>
              <h2>{TITLES[content]}</h2>
              <DialogClose onClick={close} />
            </header>
            <div key={content} className={styles.content}>
              {content === 'profile' ? <ProfileTab form={form} onClose={close} /> : null}
              {content === 'security' ? <SecurityTab {...security} /> : null}
              {content === 'outreachAccounts' ? <ImapAccountsSection /> : null}
              {content === 'notifications' ? <NotificationsTab /> : null}
              {content === 'about' ? <AboutTab open={expanded} onToggle={toggleRelease} /> : null}
              {content === 'storage' ? <StorageTab /> : null}
            </div>
          </section>
        </div>
      }
    />
  );
}

/** Narrow windows show the entries in a scrolling row. */
const keepInView = (entry: HTMLElement | null) =>
  entry?.scrollIntoView?.({ block: 'nearest', inline: 'center' });

function Entries({ chosen, onChoose }: { chosen: string; onChoose: (tab: string) => void }) {
  const hasNewVersion = useNavigationContext((state) => state.hasNewVersion);
  return (
    <ControlGroup role="tablist" label="设置" className={styles.entries}>
      {entries().map(({ tab, Icon }) => (
        <button
          key={tab}
          ref={tab === chosen ? keepInView : undefined}
          type="button"
          role="tab"
          aria-selected={tab === chosen}
          onClick={() => onChoose(tab)}
        >
          <Icon size={16} aria-hidden />
          {TITLES[tab]}
          {tab === 'about' && hasNewVersion ? <i title="有新版本" /> : null}
        </button>
      ))}
    </ControlGroup>
  );
}
