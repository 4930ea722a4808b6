/*
 * Lays out the footer of the full-width sidebar: a row of service buttons above an account row.
 * What the buttons do comes from useFooterActions, which the rail's footer uses too, so both react
 * alike. Guests get a sign-in button in place of the user menu and the points.
 */
import { Bell, Download, Headset, UserRound } from 'lucide-react';
import type { ReactNode } from 'react';
import { GeneralPressable } from '@/design/controls/pressable';
import { useDouble11PromoWindow } from '@/credit/double11-promo';
import { SidebarUserMenu } from '../user-menu/SidebarUserMenu';
import styles from './footer.module.css';
import { PointsButton } from './PointsButton';
import { UnreadBadge } from './UnreadBadge';
import { useFooterActions } from './use-footer-actions';

export function DockedFooter() {
  const actions = useFooterActions();
  // Read once here for both the row's data-promo attribute and the ribbon in PointsButton, so that
  // they switch together. False becomes undefined below, which leaves the attribute out.
  const hasPromo = useDouble11PromoWindow();
  return (
    <footer className={styles.docked}>
      <div className={styles.services}>
        <Service label="客服" icon={<Headset size={16} aria-hidden />} onPress={actions.openSupport} />
        {actions.openDownload ? (
          <Service label="下载" icon={<Download size={16} aria-hidden />} onPress={actions.openDownload} />
        ) : null}
        <Service
          label="消息"
          icon={<Bell size={16} aria-hidden />}
          unread={actions.unread}
          onPress={actions.openMessages}
        />
      </div>
      <div className={styles.account} data-promo={hasPromo || undefined}>
        {actions.isSignedIn ? (
          <>
            <SidebarUserMenu showLabel />
            <PointsButton hasPromo={hasPromo} onPress={actions.openMembership} />
          </>
        ) : (
          <GeneralPressable className={styles.signIn} onPress={actions.signIn}>
            <span className={styles.guest}>
              <UserRound size={16} aria-hidden />
            </span>
            登录/注册
          </GeneralPressable>
        )}
      </div>
    </footer>
  );
}

interface ServiceProps {
  label: string;
  icon: ReactNode;
  unread?: number;
  onPress: () => void;
}
/**
 * Without a count, unread is 0 and UnreadBadge renders nothing, so only the messages button can
 * show a badge.
 */
const Service = ({ label, icon, unread = 0, onPress }: ServiceProps) => (
  <GeneralPressable className={styles.service} focusRing="inset" onPress={onPress}>
    {icon} {label} <UnreadBadge count={unread} />
  </GeneralPressable>
);
