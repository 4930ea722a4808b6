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
  /** As high as the window allows, whatever is in it. */
  fills?: boolean;
  /** Of the middle, where the window would allow more. */
  maxBodyHeight?: number;
  /** Stays above what scrolls. */
  head?: ReactNode;
  /** Stays below, with the buttons. */
  foot?: ReactNode;
  children: ReactNode;
}

/** A dialog with much in it: only the middle scrolls. On phones it rises from below. */
export function FormDialog(props: FormDialogProps) {
  const { visible, onClose, title, width, fills, maxBodyHeight, head, foot, children } = props;
  const isPhone = useIsPhone();
  return (
    <GeneralModal
      visible={visible}
      onClose={onClose}
      title={title}
      width={width}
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
