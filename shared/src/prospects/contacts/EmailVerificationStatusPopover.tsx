import { useState, type ReactNode } from 'react';
import { GeneralPopover } from '@/design/controls/popover';
import { useIsPhone } from '@/design/theme';
import { formatEmailVerifiedAt, getEmailVerificationGuideDescription } from './email-status';
import styles from './status.module.css';
import { StatusMark } from './StatusMark';

interface Props {
  status: string;
  emailVerifiedAt?: string | undefined;
  children: ReactNode;
}

/** Explains an address's status while the pointer is over it; a press keeps the popover open until the next press. */
export function EmailVerificationStatusPopover({ status, emailVerifiedAt, children }: Props) {
  const [open, setOpen] = useState<'hovered' | 'pressed' | false>(false);
  const isPhone = useIsPhone();
  const time = emailVerifiedAt?.trim();
  return (
    <GeneralPopover
      visible={open !== false}
      onOpenChange={() => setOpen(false)}
      // The overlay that catches outside presses would lie between pointer and trigger.
      dismissOnOutsidePress={open === 'pressed'}
      placement="top"
      offset={8}
      triggerStyle={{ width: 'fit-content' }}
      content={
        <div className={styles.popover}>
          <div>
            <StatusMark status={status} />
            {time ? <time>{formatEmailVerifiedAt(time)}</time> : null}
          </div>
          {getEmailVerificationGuideDescription(status)}
        </div>
      }
    >
      <button
        type="button"
        className={styles.trigger}
        aria-expanded={open !== false}
        onClick={() => setOpen(open === 'pressed' ? false : 'pressed')}
        onPointerEnter={({ pointerType }) => {
          if (!isPhone && pointerType !== 'touch') setOpen((current) => current || 'hovered');
        }}
        onPointerLeave={() => setOpen((current) => (current === 'hovered' ? false : current))}
      >
        {children}
      </button>
    </GeneralPopover>
  );
}
