import { X } from 'lucide-react';
import { useId, type ReactNode } from 'react';
import { GeneralPressable } from '@/design/controls/pressable';
import { NextStepButton } from '@/design/controls/step-button';
import { Tooltip } from '@/design/controls/tooltip';
import { getLocalImageSource } from '@/platform/local-image';
import styles from './notices.module.css';

interface NoticeCardProps {
  /**
   * "dialog" needs a choice; screen readers announce "alert" immediately and "status" when idle. None takes the
   * focus.
   */
  role: 'dialog' | 'alert' | 'status';
  title?: string;
  /** If missing, the notice has no close button. */
  onClose?: () => unknown;
  children?: ReactNode;
  actions?: ReactNode;
}

/** The card of all update notices. */
export function NoticeCard({ role, title, onClose, children, actions }: NoticeCardProps) {
  const titleId = useId();
  return (
    <section className={styles.card} role={role} aria-labelledby={title ? titleId : undefined}>
      <img src={getLocalImageSource('vostrel/vostrel_logo_2x.png').uri} width={40} height={40} alt="" />
      <div className={styles.body}>
        {title ? <h2 id={titleId}>{title}</h2> : null}
        {children}
        {actions ? <div className={styles.actions}>{actions}</div> : null}
      </div>
      {onClose ? (
        <Tooltip content="关闭" placement="top" delay={300}>
          <GeneralPressable className={styles.close} accessibilityLabel="关闭更新提示" onPress={onClose}>
            <X size={16} />
          </GeneralPressable>
        </Tooltip>
      ) : null}
    </section>
  );
}

interface NoticeButtonProps {
  text: string;
  primary?: boolean;
  onPress: () => unknown;
}

export const NoticeButton = ({ text, primary = false, onPress }: NoticeButtonProps) => (
  <NextStepButton
    text={text}
    onPress={onPress}
    textSize={14}
    borderRadius={8}
    paddingVertical={7}
    {...(primary
      ? {}
      : { backgroundColor: 'transparent', borderColor: 'var(--c-border-1)', textColor: 'var(--c-text-1)' })}
  />
);
