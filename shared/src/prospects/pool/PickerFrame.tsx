import { useEffect, type ReactNode } from 'react';
import { GeneralModal } from '@/design/controls/modal';
import { useIsPhone } from '@/design/theme';
import type { CompanyCardListProps } from '../list/props';
import { CompanyCardList } from '../shared-parts';
import { useCustomerStore } from '../store/store';
import { PICKER_MODAL_WIDTH, usePickerModalSize } from './picker-size';
import styles from './picker.module.css';

interface PickerFrameProps {
  title: string;
  /** Why the dialog is there. */
  hint?: string | undefined;
  /** Chooses what the companies are picked for. */
  target?: ReactNode;
  /** How many can be chosen, and who is left out; what is not known is left out. */
  notes?: readonly (string | undefined)[];
  /** Stands where the list will be, or would be. */
  instead?: ReactNode;
  list: CompanyCardListProps;
  confirmText: string;
  canConfirm: boolean;
  /** What was confirmed is under way: the dialog stays. */
  isBusy: boolean;
  onConfirm: () => void;
  onClose: () => void;
}

/**
 * A dialog in which companies are ticked. The ticks are the store's: they begin empty and go with the dialog. Draw it
 * only while it is open.
 */
export function PickerFrame(props: PickerFrameProps) {
  const { title, hint, notes = [], instead, list, isBusy, onClose } = props;
  const isPhone = useIsPhone();
  const size = usePickerModalSize();
  const store = useCustomerStore();
  useEffect(() => {
    const { clearSelectedCompanies } = store.getState();
    clearSelectedCompanies();
    return clearSelectedCompanies;
  }, [store]);
  return (
    <GeneralModal
      visible
      type="form"
      title={title}
      width={PICKER_MODAL_WIDTH}
      {...size}
      fromBottom={isPhone}
      onClose={() => (isBusy ? undefined : onClose())}
      confirmText={props.confirmText}
      confirmDisabled={!props.canConfirm || isBusy}
      onConfirm={props.onConfirm}
      formContent={
        <div className={styles.frame}>
          {hint ? <p className={styles.hint}>{hint}</p> : null}
          {props.target}
          {instead ?? (
            <>
              <div className={styles.notes}>
                {notes.map((note) => (note ? <p key={note}>{note}</p> : null))}
              </div>
              <div className={styles.list}>
                <CompanyCardList pickerMode lockSelectionMode transparentSurface {...list} />
              </div>
            </>
          )}
        </div>
      }
    />
  );
}
