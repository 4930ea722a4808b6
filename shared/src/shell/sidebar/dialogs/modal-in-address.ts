import { removeQueryParam, replaceAddress } from '@/routing/change-address';

/** Dialogs that a link can ask for stand as `modal` in the address: before its fragment, or inside it. */
type DialogName = 'credit' | 'invitation';

const asksFor = (address: string, name: DialogName): boolean =>
  removeQueryParam(address, 'modal', name) !== address;

/** Lets the address say whether the dialog is open. */
export function writeDialogToAddress(name: DialogName, isOpen: boolean): void {
  const { href } = window.location;
  if (!isOpen) return replaceAddress(removeQueryParam(href, 'modal', name));
  // The membership page shows in full what the dialog would.
  if (name === 'credit' && href.includes('credit-modal'))
    return replaceAddress(removeQueryParam(href, 'modal', name));
  if (asksFor(href, name)) return;
  const url = new URL(href);
  url.searchParams.set('modal', name);
  replaceAddress(url.href);
}
