/*
 * Lays out the collapsed sidebar's footer as a column of icon items. It shares its actions with
 * the docked footer through useFooterActions and its figures through usePointsFigures, but has to
 * fit them into labels and tooltips. The points, the user menu and the short-lived promotion label
 * exist only for signed-in users.
 */
import { Bell, Download, Headset, UserRound } from 'lucide-react';
import { useEffect, useState } from 'react';
import { DOUBLE11_DISCOUNT_LABEL, useDouble11PromoWindow } from '@/credit/double11-promo';
import { DiscountLabel } from '@/design/controls/card';
import { PointsCoin, UnlimitedCoin } from '@/design/icons-product';
import { RailItem } from '../frame/RailItem';
import { SidebarUserMenu } from '../user-menu/SidebarUserMenu';
import styles from './footer.module.css';
import { UnreadBadge } from './UnreadBadge';
import { useFooterActions } from './use-footer-actions';
import { usePointsFigures } from './use-points-figures';

const COLLAPSED_DOUBLE11_LABEL_MS = 3000;

export function RailFooter() {
  const actions = useFooterActions();
  return (
    <footer className={styles.rail}>
      <RailItem
        icon={<Headset size={22} aria-hidden />}
        label="客服"
        tooltip="客服"
        accessibilityLabel="联系客服"
        onPress={actions.openSupport}
      />
      {actions.openDownload ? (
        <RailItem
          icon={<Download size={22} aria-hidden />}
          label="下载"
          tooltip="下载"
          onPress={actions.openDownload}
        />
      ) : null}
      <RailItem
        icon={
          <span className={styles.badged}>
            <Bell size={22} aria-hidden />
            <UnreadBadge count={actions.unread} />
          </span>
        }
        label="消息"
        tooltip="消息中心"
        onPress={actions.openMessages}
      />
      {actions.isSignedIn ? (
        <>
          <PointsItem onPress={actions.openMembership} />
          <SidebarUserMenu />
          <RailRibbon />
        </>
      ) : (
        <RailItem
          icon={
            <span className={styles.guest}>
              <UserRound size={16} aria-hidden />
            </span>
          }
          tooltip="登录或注册"
          onPress={actions.signIn}
        />
      )}
    </footer>
  );
}

/**
 * Folds what PointsButton shows in several elements into one item: the points are the label, and
 * the tooltip and the spoken name carry the rest.
 */
function PointsItem({ onPress }: { onPress: () => void }) {
  const { isUnlimited, points, freeChecks, failure, retry } = usePointsFigures();
  const rest = freeChecks === null ? null : `免费背调 ${freeChecks} 次`;
  // A failure takes the place of the free checks in both texts. With 3 checks left, the tooltip
  // ends in "免费背调 3 次" and the spoken name in "剩余免费背调 3 次"; with null, both are just "会员中心". Zero
  // still gives a text, as the test is for null.
  const spoken = failure ?? (rest && `剩余${rest}`);
  const shown = failure ?? rest;
  return (
    <RailItem
      icon={isUnlimited ? <UnlimitedCoin size={22} /> : <PointsCoin size={22} />}
      label={points}
      tooltip={shown ? `会员中心 · ${shown}` : '会员中心'}
      accessibilityLabel={spoken ? `会员中心，${spoken}` : '会员中心'}
      onPress={() => {
        // The item has a single press target, so one press both reads the figures again and opens
        // the membership centre.
        if (failure) retry();
        onPress();
      }}
    />
  );
}

/** Shows the promotion's label for a few seconds. */
function RailRibbon() {
  const hasPromo = useDouble11PromoWindow();
  const [isOver, setOver] = useState(false);
  // The time runs from mounting, whether or not the promotion is on. Mounting again, for example
  // after the sidebar was docked and collapsed, shows the label anew. The cleanup stops a timer
  // that would outlive the component.
  useEffect(() => {
    const timer = setTimeout(() => setOver(true), COLLAPSED_DOUBLE11_LABEL_MS);
    return () => clearTimeout(timer);
  }, []);
  return hasPromo && !isOver ? (
    <div className={styles.railRibbon}>
      <DiscountLabel
        text={DOUBLE11_DISCOUNT_LABEL}
        width={164}
        fontSize={12}
        fontWeight="600"
        transform="-4deg"
      />
    </div>
  ) : null;
}
