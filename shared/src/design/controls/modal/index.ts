export { DialogClose } from './DialogClose';
export { FormDialog } from './FormDialog';
export { GeneralModal, type GeneralModalProps } from './GeneralModal';
export { NameDialog } from './NameDialog';
