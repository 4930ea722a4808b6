import { ResizeHandle, type ResizeHandleProps } from './ResizeHandle';

/** Sets the width directly, so that the content does not render while the edge is dragged. */
const setPanelWidth = (width: number, { parentElement: panel }: HTMLElement): void => {
  if (panel) panel.style.width = `${width}px`;
};

type PanelEdgeProps = Pick<ResizeHandleProps, 'width' | 'limits' | 'className'> &
  Required<Pick<ResizeHandleProps, 'onSettled'>>;

/** The resize handle at the left edge of a side panel; a direct child of the panel. */
export const PanelEdge = (props: PanelEdgeProps) => (
  <ResizeHandle {...props} label="调整面板宽度" edge="left" hasGrip onMove={setPanelWidth} />
);
