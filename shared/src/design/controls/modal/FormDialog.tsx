import type { ReactNode } from 'react';
import { useIsPhone } from '../../theme/screen-info';
import { classes } from '../style';
import styles from './form-dialog.module.css';
import { GeneralModal } from './GeneralModal';

interface FormDialogProps {
  visible: boolean;
  onClose: () => void;
  title: string;
  width: number;
  /** As in `GeneralModal`. */
  isBusy?: boolean;
  /** Always uses the full window height. */
  fills?: boolean;
  /** Limits the height of the scrolling part. */
  maxBodyHeight?: number;
  /** Fixed above the scrolling part. */
  head?: ReactNode;
  /** Fixed below the scrolling part; contains the buttons. */
  foot?: ReactNode;
  children: ReactNode;
}

/** A dialog with a fixed header and footer and a scrolling body. A bottom sheet on phones. */
export function FormDialog(props: FormDialogProps) {
  const {
    visible,
    onClose,
    title,
    width,
    isBusy = false,
    fills,
    maxBodyHeight,
    head,
    foot,
    children,
  } = props;
  const isPhone = useIsPhone();
  return (
    <GeneralModal
      visible={visible}
      onClose={onClose}
      title={title}
      width={width}
      isBusy={isBusy}
      fromBottom={isPhone}
      showButton={false}
      formContent={
        <div className={classes(styles.frame, fills && styles.fills)}>
          {head ? <div>{head}</div> : null}
          <div className={styles.body} style={{ maxHeight: maxBodyHeight }}>
            {children}
          </div>
          {foot ? <div className={styles.foot}>{foot}</div> : null}
        </div>
      }
    />
  );
}
