import { useState, type ReactNode } from 'react';
import { CustomerSeaGroupManageModal, CustomerTagManageModal } from '../shared-parts';

interface ManageDialogs {
  openTags: () => void;
  openGroups: () => void;
  /** Opens the groups with the dialog for a new one. */
  openNewGroup: () => void;
  manageDialog: ReactNode;
}

/** The dialogs for the user's tags and groups. A colleague's cannot be managed. */
export function useManageDialogs(canManage: boolean): ManageDialogs {
  const [open, setOpen] = useState<'tags' | 'groups' | 'new group' | null>(null);
  const close = () => setOpen(null);
  let manageDialog: ReactNode = null;
  if (canManage && open === 'tags') manageDialog = <CustomerTagManageModal onClose={close} />;
  else if (canManage && open)
    manageDialog = <CustomerSeaGroupManageModal openAddOnVisible={open === 'new group'} onClose={close} />;
  return {
    openTags: () => setOpen('tags'),
    openGroups: () => setOpen('groups'),
    openNewGroup: () => setOpen('new group'),
    manageDialog,
  };
}
