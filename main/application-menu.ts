import { Menu } from 'electron';

/** The client draws its own commands. On macOS the menu is also what makes ⌘C, ⌘V, ⌘X, ⌘A and ⌘Q work. */
export function setApplicationMenu(): void {
  Menu.setApplicationMenu(
    process.platform === 'darwin'
      ? Menu.buildFromTemplate([{ role: 'appMenu' }, { role: 'editMenu' }])
      : null,
  );
}
