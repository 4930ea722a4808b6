export { GeneralModal, type GeneralModalProps } from './GeneralModal';
