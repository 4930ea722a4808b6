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
  /** Explains the purpose of the dialog. */
  hint?: string | undefined;
  /** Selects the target for the companies. */
  target?: ReactNode;
  /** Notes above the list, such as counts; undefined ones are skipped. */
  notes: readonly (string | undefined)[];
  /** Replaces the list, for example while loading. */
  placeholder: ReactNode;
  list: CompanyCardListProps;
  confirmText: string;
  canConfirm: boolean;
  /** The confirmed action is running; the dialog cannot be closed. */
  isBusy: boolean;
  onConfirm: () => void;
  onClose: () => void;
}

/**
 * A dialog for selecting companies. It clears the store's selection when it is mounted and unmounted, so render it
 * only while it is open.
 */
export function PickerFrame(props: PickerFrameProps) {
  const { title, hint, notes, placeholder, list, isBusy, onClose } = props;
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
      isBusy={isBusy}
      onClose={onClose}
      confirmText={props.confirmText}
      confirmDisabled={!props.canConfirm}
      onConfirm={props.onConfirm}
      formContent={
        <div className={styles.frame}>
          {hint ? <p className={styles.hint}>{hint}</p> : null}
          {props.target}
          {placeholder ?? (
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
