export { Tooltip } from './Tooltip';
export { TipArea } from './TipArea';
