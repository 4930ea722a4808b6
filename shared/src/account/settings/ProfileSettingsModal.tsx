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

/** The user's own settings. What was typed, unfolded or begun in them outlives their closing. */
export function ProfileSettingsModal({ open, onOpenChange, initialTab }: ProfileSettingsModalProps) {
  const close = () => onOpenChange(false);
  const [tab, setTab] = useState(initialTab);
  const [asked, setAsked] = useState({ open, initialTab });
  if (asked.open !== open || asked.initialTab !== initialTab) {
    setAsked({ open, initialTab });
    if (open) setTab(initialTab);
  }
  const form = useProfileForm();
  const security = useSecurity();
  const [unfolded, setUnfolded] = useState<readonly string[]>([]);
  const toggleRelease = (key: string) => setUnfolded((now) => toggleItem(now, key));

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
              {content === 'about' ? <AboutTab open={unfolded} onToggle={toggleRelease} /> : null}
              {content === 'storage' ? <StorageTab /> : null}
            </div>
          </section>
        </div>
      }
    />
  );
}

/** In a narrow window they stand in a row that scrolls. */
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
