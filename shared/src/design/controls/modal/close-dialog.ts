import { createContext, useContext } from 'react';

export const CloseDialogContext = createContext<() => void>(() => undefined);
/** Closes the dialog that contains the component. */
export const useCloseDialog = () => useContext(CloseDialogContext);
