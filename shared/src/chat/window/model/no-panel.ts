import type { SidePanelControls } from '../slots';

const nothing = () => {};

/** The panel's controls until it has reported its own. */
export const NO_PANEL: SidePanelControls = {
  isOpen: false,
  prospects: null,
  toggleProspects: nothing,
  toggleAgent: nothing,
  toggleSharedProspects: nothing,
  openSharedProspects: nothing,
  close: nothing,
};
