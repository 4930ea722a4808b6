export { ConfirmDialog } from './ConfirmDialog';
export { useCloseDialog } from './close-dialog';
export { DialogCancel } from './DialogCancel';
export { DialogClose } from './DialogClose';
export { DialogField } from './DialogField';
export { FormDialog } from './FormDialog';
export { GeneralModal, type GeneralModalProps } from './GeneralModal';
export { NameDialog } from './NameDialog';
