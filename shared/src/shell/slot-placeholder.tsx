import type { ComponentType } from 'react';
import { GeneralModal } from '@/design/controls/modal';
import styles from './slot-placeholder.module.css';

/** Stands in a panel until its domain brings the real one. */
export function panelPlaceholder(title: string): ComponentType<object> {
  const Placeholder = () => <p className={styles['panel']}>{title}</p>;
  return Placeholder;
}

/** Stands for a dialog: named, empty, and as easy to close as the real one. */
export function dialogPlaceholder<Props extends object>(
  title: string,
  read: (props: Props) => { visible: boolean; onClose: () => void },
): ComponentType<Props> {
  const Placeholder = (props: Props) => (
    <GeneralModal
      {...read(props)}
      title={title}
      singleButton
      showButton={false}
      width={480}
      formContent={null}
    />
  );
  return Placeholder;
}

export const nothing = () => null;
