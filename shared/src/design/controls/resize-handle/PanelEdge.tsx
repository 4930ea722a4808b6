import { ResizeHandle, type ResizeHandleProps } from './ResizeHandle';

/** While it is drawn only the panel's box changes; what stands in it is not drawn anew. */
const drawPanel = (width: number, { parentElement: panel }: HTMLElement): void => {
  if (panel) panel.style.width = `${width}px`;
};

type PanelEdgeProps = Pick<ResizeHandleProps, 'width' | 'limits' | 'className'> &
  Required<Pick<ResizeHandleProps, 'onSettled'>>;

/** The left edge of a panel beside the page, by which it is made wider. It stands in the panel's own box. */
export const PanelEdge = (props: PanelEdgeProps) => (
  <ResizeHandle {...props} label="调整面板宽度" edge="left" hasGrip onMove={drawPanel} />
);
