export { PanelEdge } from './PanelEdge';
export { ResizeHandle } from './ResizeHandle';
