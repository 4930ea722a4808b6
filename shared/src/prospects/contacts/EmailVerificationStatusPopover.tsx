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

/** Tells what the status of an address means: while the pointer rests on it, or until the next press once it was pressed. */
export function EmailVerificationStatusPopover({ status, emailVerifiedAt, children }: Props) {
  const [open, setOpen] = useState<'resting' | 'pressed' | false>(false);
  const isPhone = useIsPhone();
  const time = emailVerifiedAt?.trim();
  return (
    <GeneralPopover
      visible={open !== false}
      onOpenChange={() => setOpen(false)}
      // What catches presses outside would also lie between pointer and trigger.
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
          if (!isPhone && pointerType !== 'touch') setOpen((now) => now || 'resting');
        }}
        onPointerLeave={() => setOpen((now) => (now === 'resting' ? false : now))}
      >
        {children}
      </button>
    </GeneralPopover>
  );
}
