import { useCallback, useEffect, useRef, useState } from 'react';
import type { SidePanelControls } from '../../cards/panel/props';

type Press = 'handleOpenCurrentChatCardSidebar' | 'handleToggleAgentSidebar';

/** Returns the side panel's controls and their setter. A press before the panel's code has loaded runs afterwards. */
export function usePanelControls(
  chatId: number,
): [panel: SidePanelControls, setControls: (panel: SidePanelControls) => void] {
  const pendingPress = useRef<Press | null>(null);
  const [panel, setPanel] = useState((): SidePanelControls => {
    const later = (press: Press | null) => () => {
      pendingPress.current = press;
    };
    return {
      rightPanelOpen: false,
      prospects: null,
      handleOpenCurrentChatCardSidebar: later('handleOpenCurrentChatCardSidebar'),
      handleToggleAgentSidebar: later('handleToggleAgentSidebar'),
      // Only cancels a pending press: no panel is open yet.
      closeRightPanel: later(null),
    };
  });
  // The press belongs to the chat that was closed.
  useEffect(
    () => () => {
      pendingPress.current = null;
    },
    [chatId],
  );
  const setControls = useCallback((controls: SidePanelControls) => {
    setPanel(controls);
    const press = pendingPress.current;
    pendingPress.current = null;
    if (press) controls[press]();
  }, []);
  return [panel, setControls];
}
