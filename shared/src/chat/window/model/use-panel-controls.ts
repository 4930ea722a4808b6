import { useCallback, useEffect, useRef, useState } from 'react';
import type { SidePanelControls } from '../slots';

type Press = 'handleToggleAgentSidebar' | 'handleToggleSharingChatCardSidebar';

/** The side panel's controls, and who takes them from it. What is pressed before its code is there happens once it is. */
export function usePanelControls(
  chatId: number,
): [panel: SidePanelControls, take: (panel: SidePanelControls) => void] {
  const pressed = useRef<Press | null>(null);
  const [panel, setPanel] = useState((): SidePanelControls => {
    const later = (press: Press | null) => () => {
      pressed.current = press;
    };
    return {
      rightPanelOpen: false,
      prospects: null,
      handleOpenCurrentChatCardSidebar: () => {},
      handleToggleAgentSidebar: later('handleToggleAgentSidebar'),
      handleToggleSharingChatCardSidebar: later('handleToggleSharingChatCardSidebar'),
      closeRightPanel: later(null),
    };
  });
  // It was meant for the chat that is left.
  useEffect(
    () => () => {
      pressed.current = null;
    },
    [chatId],
  );
  const take = useCallback((controls: SidePanelControls) => {
    setPanel(controls);
    const press = pressed.current;
    pressed.current = null;
    if (press) controls[press]();
  }, []);
  return [panel, take];
}
