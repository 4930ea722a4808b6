import { BrowserWindow, clipboard, Menu, type ContextMenuParams, type WebContents } from 'electron';
import { contextMenuEntries, linkToCopy, type ContextMenuAction } from './context-menu-entries';
import { openExternally } from './external-address';

function runAction(action: ContextMenuAction, contents: WebContents, facts: ContextMenuParams): void {
  const link = facts.linkURL.trim();
  switch (action) {
    case 'openLink':
      openExternally(link);
      break;
    case 'copyLink':
      void clipboard.writeText(linkToCopy(link));
      break;
    case 'copyImage':
      contents.copyImageAt(facts.x, facts.y);
      break;
    case 'saveImage':
      contents.downloadURL(facts.srcURL);
      break;
    // The other actions are named after methods of WebContents, such as `copy`.
    default:
      contents[action]();
  }
}

/** Adds a context menu to a page. */
export function attachContextMenu(contents: WebContents): void {
  contents.on('context-menu', (_event, facts) => {
    const entries = contextMenuEntries(facts);
    if (!entries.length) return;
    const menu = Menu.buildFromTemplate(
      entries.map((entry) =>
        entry === 'separator'
          ? { type: 'separator' }
          : {
              label: entry.label,
              enabled: entry.enabled,
              click: () => runAction(entry.action, contents, facts),
            },
      ),
    );
    const window = BrowserWindow.fromWebContents(contents.hostWebContents ?? contents);
    menu.popup(window ? { window } : {});
  });
}
