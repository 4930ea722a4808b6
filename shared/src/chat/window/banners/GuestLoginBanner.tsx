import { Button } from '@/design/controls/button';
import { openLoginGate } from '@/routing/login-gate';
import styles from './banners.module.css';

/** Invites guests to sign in. */
export function GuestLoginBanner({ topInset }: { topInset: number }) {
  return (
    <div className={styles.guest} style={{ marginTop: topInset }}>
      <Button tone="primary" onClick={() => openLoginGate()}>
        登录/注册
      </Button>
    </div>
  );
}
