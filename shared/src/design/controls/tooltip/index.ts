export { Tooltip, type TooltipProps } from './Tooltip';
export { TipArea } from './TipArea';
