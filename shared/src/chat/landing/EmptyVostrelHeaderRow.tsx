import { useState } from 'react';
import { useOpenMembershipCenter } from '@/credit/use-open-membership-center';
import { getLocalImageSource } from '@/platform/local-image';
import styles from './landing.module.css';
import { MembershipBubble } from './slots';

/** Left end of the bubble's pointer, in px. Its tip is 8 px further right, above the middle of the cat. */
const POINTER_LEFT = 26;

/** Greeting with the assistant's picture and a membership offer. */
export function EmptyVostrelHeaderRow({ isOrgMember }: { isOrgMember: boolean }) {
  const [isDismissed, setDismissed] = useState(false);
  const openMembership = useOpenMembershipCenter();
  return (
    <div className={styles.speaker}>
      <div className={styles.cat}>
        <img src={getLocalImageSource('vostrel/vostrel_220_2x.png').uri} width={38} height={38} alt="" />
        {isOrgMember || isDismissed ? null : (
          <div className={styles.bubble}>
            <MembershipBubble
              pointerLeft={POINTER_LEFT}
              onPressCta={openMembership}
              onDismiss={() => setDismissed(true)}
            />
          </div>
        )}
      </div>
      <h1>嗨，我是外贸专家澜策</h1>
    </div>
  );
}
