import { removeQueryParam, replaceAddress } from '@/routing/change-address';

/**
 * Dialogs that a link can open. The address names them in `modal`, in its query or in the query of its
 * fragment.
 */
type DialogName = 'credit' | 'invitation';

const includesDialog = (address: string, name: DialogName): boolean =>
  removeQueryParam(address, 'modal', name) !== address;

/** Adds the dialog to the address when it opens, and removes it when it closes. */
export function writeDialogToAddress(name: DialogName, isOpen: boolean): void {
  const { href } = window.location;
  if (!isOpen) return replaceAddress(removeQueryParam(href, 'modal', name));
  // The membership page already shows the content of the dialog.
  if (name === 'credit' && href.includes('credit-modal'))
    return replaceAddress(removeQueryParam(href, 'modal', name));
  if (includesDialog(href, name)) return;
  const url = new URL(href);
  url.searchParams.set('modal', name);
  replaceAddress(url.href);
}
